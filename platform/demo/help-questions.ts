/*
 * Holds the Romanian help texts as two separate lists, one for patients and one for doctors. Both
 * are written as question and answer pairs and turned into FaqEntry objects once, when the module
 * loads, so importers share the same arrays. Pairs keep their written order in the result.
 */
import type { FaqEntry } from '../../model/records/settings-record';

/**
 * The labelled tuple makes the compiler reject a pair with a missing or extra text, but both
 * halves are plain strings, so swapping question and answer would go unnoticed.
 */
const entries = (texts: [question: string, answer: string][]): FaqEntry[] =>
  texts.map(([question, answer]) => ({ question, answer }));

/**
 * Answers quote on-screen labels such as „Scrie întrebare” and „Portofel” word for word, so
 * renaming a label means editing the text here too. The curly Romanian quotes also leave the
 * surrounding string literal intact, whereas a straight single quote would need escaping.
 */
export const patientHelp = entries([
  [
    'Cum pun o întrebare unui doctor?',
    'Alege un doctor din listă, apasă „Scrie întrebare” și descrie ce te îngrijorează. Poți atașa fotografii și analize. După plată, întrebarea ajunge imediat la doctor.',
  ],
  [
    'În cât timp primesc răspunsul?',
    'Timpul obișnuit de răspuns este scris lângă numele fiecărui doctor. Te anunțăm prin e-mail sau SMS când răspunsul a sosit.',
  ],
  [
    'Ce fac dacă este o urgență?',
    'Sună la 112. Platforma nu înlocuiește serviciile de urgență și nici consultul la cabinet.',
  ],
  [
    'Nu știu la ce specialitate să scriu. Ce aleg?',
    'Alege „Nu cunoști specialitatea?”, iar noi trimitem întrebarea doctorului potrivit.',
  ],
  [
    'Cine îmi vede întrebarea?',
    'Doctorii cărora le este trimisă și echipa Kelvora. Dacă bifezi „Doresc anonimitate”, doctorii nu îți văd numele.',
  ],
  [
    'Pot pune o întrebare suplimentară?',
    'Da. Cât timp conversația este deschisă și doctorul primește întrebări, o întrebare suplimentară costă mai puțin.',
  ],
  [
    'Ce se întâmplă dacă doctorul nu răspunde?',
    'Trimitem întrebarea altui doctor din aceeași specialitate. Dacă întrebarea se închide fără răspuns, scrie-ne pe chat ca să îți returnăm banii.',
  ],
  [
    'De ce a eșuat plata?',
    'Motivul este scris în conversație. De obicei ajută să verifici limita cardului sau să încerci cu alt card: întrebarea ta rămâne salvată.',
  ],
  ['Unde găsesc factura?', 'În conversație, imediat după ce plata a fost acceptată.'],
  [
    'Cum îmi șterg cardul salvat?',
    'Intră în profil, la „Portofel”, și apasă „Șterge card”. Nu păstrăm numărul cardului, doar ultimele cifre.',
  ],
]);

/**
 * The rules given here, such as answering within 24 hours or withdrawing fees once a month, are
 * only prose; changing a number here changes no behaviour. Some topics mirror the patient list: a
 * refused question goes to a colleague here, and an unanswered one goes to another doctor there,
 * so edit the two together.
 */
export const doctorHelp = entries([
  [
    'Cum aflu că am o întrebare nouă?',
    'Primești o notificare în aplicație și, dacă ai ales așa, un e-mail sau un SMS.',
  ],
  [
    'În cât timp trebuie să răspund?',
    'De obicei, în 24 de ore. Dacă nu poți răspunde, oprește „Vrei să primești întrebări?” din profil, ca să nu mai primești altele. Cabinetul virtual are un comutator propriu.',
  ],
  [
    'Pot cere detalii înainte să răspund?',
    'Da, la prima întrebare a unei conversații. Alege „Cere clarificări”: pacientul îți răspunde gratuit, iar tu poți cere și fotografii.',
  ],
  [
    'Cum îmi retrag onorariile?',
    'Din pagina „Onorarii”, o dată pe lună, după ce contractul tău a fost verificat.',
  ],
  [
    'Ce documente sunt necesare?',
    'Cartea de identitate, avizul de liberă practică și certificatul de membru.',
  ],
  [
    'Ce este cabinetul virtual?',
    'O pagină a ta, cu prețurile tale, la care îți pot scrie pacienții pe care îi urmărești deja.',
  ],
  [
    'Cum ofer consultații video?',
    'Cere echipei să activeze funcția, apoi alege zilele și orele din „Consultații video”.',
  ],
  [
    'Pot corecta un răspuns trimis?',
    'Nu, dar poți adăuga ceva la sfârșit, până la următoarea întrebare a pacientului.',
  ],
  [
    'Cine hotărăște ce testimoniale apar în profil?',
    'Tu. În „Testimoniale” le poți ascunde pe cele pe care nu vrei să le arăți.',
  ],
  ['Pot refuza o întrebare?', 'Da. Spune-ne de ce, iar noi o trimitem altui coleg.'],
]);
