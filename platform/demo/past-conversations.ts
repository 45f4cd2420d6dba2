/*
 * Holds short finished conversations, each a patient's question with one answer and sometimes
 * feedback. The entries carry no ids, dates or doctors; demoQuestions adds those when it turns
 * each entry into a full question. The position in the list drives several of the added values, so
 * order is part of the data. The feedback objects differ on purpose in their approval flags, which
 * gives the resulting questions several feedback states.
 */
import type { AnswerFeedback, PatientDetails } from '../../model/records/question';

/**
 * Age and gender take their types from PatientDetails, so they follow changes made there. They
 * become the patient details of the question, together with an emotional state worked out from the
 * position; no nickname or city is set for these patients.
 */
interface PastConversation extends Pick<PatientDetails, 'age' | 'gender'> {
  title: string;
  description: string;
  /**
   * Becomes the single answer of the question and is attributed to the cardiologist, so the text
   * has to suit that doctor.
   */
  answer: string;
  /**
   * Leave it out for a patient who gave no feedback, as in the entries about swollen legs and
   * fainting. The question then gets no thumbs-up either, because demoQuestions adds its feedback
   * defaults only when this object exists.
   */
  feedback?: AnswerFeedback;
}

/**
 * Spread into feedback that has been approved and may be shown to everyone. Two entries do without
 * it: the runners' one sets neither flag, and the heart murmur one is approved but has
 * visibleToAll set to false. Using this constant there would remove those two cases.
 */
const approved = { approved: true, visibleToAll: true };

/**
 * Append new entries at the end. demoQuestions builds the id from the index, so inserting one in
 * the middle gives later conversations another id, date and patient. The first entry is dated 12
 * days back and each following one 11 days earlier, which puts the eleventh at 122 days. The entry
 * about chest stings carries both a long userFeedbackText and a shorter enchantedFeedbackText, so
 * it covers feedback that exists in two wordings.
 */
export const pastConversations: PastConversation[] = [
  {
    title: 'Puls mic la alergători',
    description: 'Alerg de patru ori pe săptămână și ceasul îmi arată noaptea un puls de 44. Este normal?',
    answer:
      'Bună ziua! La cineva antrenat, un puls de 44 în somn este normal: inima pompează mai mult la fiecare bătaie. Ar fi o problemă doar dacă ați ameți, ați leșina sau ați obosi neobișnuit de repede.',
    age: 29,
    gender: 'male',
    feedback: {
      nickname: 'Cătălin',
      userFeedbackText: 'Foarte clar și foarte rapid. Alerg liniștit mai departe!',
    },
  },
  {
    title: 'Colesterol 240 la 42 de ani',
    description: 'Colesterolul total este 240, iar LDL 155. Nu fumez, tensiunea este bună. Iau pastile?',
    answer:
      'Bună ziua! La riscul dumneavoastră începem fără pastile: trei luni cu mai puține grăsimi animale, pește de două ori pe săptămână și 30 de minute de mers alert pe zi. Apoi repetăm analizele și hotărâm.',
    age: 42,
    gender: 'female',
    feedback: {
      ...approved,
      nickname: 'Luminița',
      userFeedbackText: 'Mi-a dat un plan pe care chiar îl pot urma. Mulțumesc!',
    },
  },
  {
    title: 'Înțepături în piept',
    description:
      'Simt înțepături scurte în partea stângă a pieptului, mai ales când respir adânc. Am 24 de ani.',
    answer:
      'Bună ziua! Durerile scurte, ca un ac, care se schimbă cu respirația, vin aproape întotdeauna de la mușchi și coaste, nu de la inimă. Dacă durerea devine o apăsare care ține peste zece minute, sunați la 112.',
    age: 24,
    gender: 'male',
    feedback: {
      ...approved,
      nickname: 'R.',
      userFeedbackText:
        'Nu dormisem de două nopți de frică. Citisem tot ce se putea citi pe internet și eram convins că am ceva la inimă. Răspunsul a venit în mai puțin de o oră, cu explicații pe care le-a înțeles și mama, și cu semnele la care chiar trebuie să fiu atent. Am făcut și un EKG, exact cum mi s-a recomandat, iar totul este în regulă. Recomand din toată inima, la propriu!',
      enchantedFeedbackText:
        'Nu dormisem de două nopți de frică. Răspunsul a venit în mai puțin de o oră, cu explicații pe care le-a înțeles și mama. Recomand din toată inima!',
    },
  },
  {
    title: 'Tensiune în sarcină',
    description:
      'Sunt în săptămâna 28 și am avut de două ori tensiunea 140 cu 90. Ginecologul este în concediu.',
    answer:
      'Bună ziua! În sarcină, 140 cu 90 repetat înseamnă că trebuie să vă vadă un medic astăzi, nu peste o săptămână: mergeți la camera de gardă a maternității. Dacă apar dureri de cap puternice sau tulburări de vedere, sunați la 112.',
    age: 31,
    gender: 'female',
    feedback: {
      ...approved,
      nickname: 'Ioana',
      userFeedbackText: 'Am mers la spital chiar atunci. Suntem bine amândoi.',
    },
  },
  {
    title: 'Picioare umflate seara',
    description: 'Mama, 71 de ani, are gleznele umflate seara. Dimineața sunt normale. Este de la inimă?',
    answer:
      'Bună ziua! Dacă umflătura dispare peste noapte și este la fel la ambele picioare, de vină sunt cel mai des venele sau un medicament pentru tensiune. Trimiteți-mi lista de medicamente. Dacă obosește sau se sufocă la efort, facem o ecografie a inimii.',
    age: 71,
    gender: 'female',
  },
  {
    title: 'Suflu descoperit la control',
    description:
      'Medicul de familie mi-a auzit un suflu la inimă. Nu am simptome. Cât de repede să merg la ecografie?',
    answer:
      'Bună ziua! Fără simptome, o ecografie în următoarele două luni este suficientă. Multe sufluri sunt nevinovate. Până atunci puteți duce o viață obișnuită, inclusiv sport.',
    age: 38,
    gender: 'male',
    feedback: {
      approved: true,
      visibleToAll: false,
      nickname: 'Dorel',
      userFeedbackText: 'Bun, dar puțin cam scurt.',
    },
  },
  {
    title: 'Aspirină în fiecare zi?',
    description: 'Am 55 de ani și sunt sănătos. Un prieten ia aspirină zilnic pentru inimă. Să iau și eu?',
    answer:
      'Bună ziua! Nu. La un om sănătos, riscul de sângerare este mai mare decât folosul. Aspirina zilnică îi ajută pe cei care au avut deja un infarct, un accident vascular sau un stent.',
    age: 55,
    gender: 'male',
    feedback: { ...approved, nickname: 'Sandu', userFeedbackText: 'Răspuns direct, exact ce căutam.' },
  },
  {
    title: 'Puls de 110 după răceală',
    description: 'Am trecut printr-o viroză și de atunci pulsul îmi sare la 110 când urc scările.',
    answer:
      'Bună ziua! După o infecție, inima are nevoie de două-trei săptămâni să revină. Hidratați-vă, reluați efortul treptat și evitați sportul intens. Dacă apar dureri în piept sau nu respirați bine culcat, este nevoie de un consult în aceeași zi.',
    age: 33,
    gender: 'female',
    feedback: {
      ...approved,
      nickname: 'Alexandra',
      userFeedbackText: 'Mulțumesc pentru răbdare și pentru explicații!',
    },
  },
  {
    title: 'Anticoagulant și extracție dentară',
    description:
      'Iau anticoagulant pentru fibrilație atrială. Trebuie să îl opresc înainte să-mi scot o măsea?',
    answer:
      'Bună ziua! Nu îl opriți singur. Pentru o singură măsea, de cele mai multe ori se sare doar doza din dimineața extracției. Spuneți-i dentistului ce luați și sunați-mă dacă are îndoieli.',
    age: 68,
    gender: 'male',
    feedback: {
      ...approved,
      nickname: 'domnul Mișu',
      userFeedbackText: 'Fiica mea a scris în locul meu. Totul a mers bine.',
    },
  },
  {
    title: 'Leșin la recoltarea de sânge',
    description:
      'Am leșinat când mi s-a luat sânge. Mi s-a mai întâmplat o dată, la 16 ani. Fac investigații la inimă?',
    answer:
      'Bună ziua! Un leșin la vederea sângelui este o reacție a nervilor, nu o boală de inimă. Data viitoare cereți să stați întins, beți apă înainte și încordați picioarele. Un EKG simplu este suficient.',
    age: 27,
    gender: 'female',
  },
  {
    title: 'Defibrilator și zbor cu avionul',
    description: 'Tata are defibrilator implantat de trei luni. Poate zbura?',
    answer:
      'Bună ziua! Da. Să aibă la el cardul aparatului și să ceară la aeroport control manual, fără detectorul portabil ținut deasupra pieptului.',
    age: 63,
    gender: 'male',
    feedback: {
      ...approved,
      nickname: 'Tina',
      userFeedbackText: 'Scurt, exact, prietenos. Am ajuns cu bine!',
    },
  },
];
