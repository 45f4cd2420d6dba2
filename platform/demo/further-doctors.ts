/*
 * Builds a crowd of invented doctor profiles from a table of specialties and short word lists.
 * Table rows are repeated by their doctor count, and the position in that flattened list fixes a
 * profile's name and portrait, while one shared Dice supplies career length, town, status and
 * activity figures. Values that must agree are derived from each other: experience sets the
 * graduation year and feeds both the biography and the summary, and the number of people helped
 * sets the votes and thanks. Draws happen profile by profile in source order, so adding, removing
 * or moving one can change the profiles built after it.
 */
import type { DoctorProfile, PriceSettings } from '../../model/records/doctor-profile';
import { MINUTE } from '../../model/tables/durations';
import { DefaultPriceSettings } from '../../model/tables/prices';
import { inYears } from '../../model/rules/years';
import { Dice } from './demo-values';
import { interpretationsOf } from './medical-tests';

/**
 * One table row, which can yield several profiles; apart from category and topics, a missing field
 * falls back to a default or is left out of the profile.
 */
interface Specialty {
  category: string;
  /**
   * Number of profiles made from this row; one when absent.
   */
  doctors?: number;
  /**
   * Completes the sentence "Răspund cel mai des la întrebări despre …", so it is a lowercase
   * phrase without a final full stop, which the template adds.
   */
  topics: string;
  /**
   * Shown on only some of the row's profiles, since a draw decides for each one.
   */
  supraCategory?: string;
  /**
   * Set for rows outside the medical grades: it replaces the drawn title in the biography and
   * summary, and the profile's titleCategory becomes "Altă titulatură".
   */
  profession?: { prefix: string; title: string };
  tests?: string[];
  /**
   * Gives the row's doctors their own price settings; without it priceSettings stays undefined.
   */
  basePrice?: number;
}

const dentist = { prefix: 'Dr.', title: 'Medic dentist' };

/**
 * Row order matters, because positions run on across rows: the fifteen cardiologists take 0 to 14
 * and internal medicine takes 15. Inserting a row or raising a count gives every later profile
 * another name and portrait. The counts add up to 51, exactly the number of surnames, so one more
 * doctor would make a surname repeat.
 */
const specialties: Specialty[] = [
  {
    category: 'Cardiologie',
    doctors: 15,
    topics: 'hipertensiune, palpitații și dureri în piept',
    supraCategory: 'ecocardiografie',
    tests: ['Electrocardiogramă (EKG)', 'Ecografie'],
  },
  {
    category: 'Medicină internă',
    topics: 'oboseală, analize modificate și boli cronice',
    tests: ['Analize de sânge', 'Analize de urină'],
  },
  { category: 'Dermatovenerologie', doctors: 2, topics: 'acnee, eczeme, căderea părului și alunițe' },
  { category: 'Obstetrică-Ginecologie', topics: 'sarcină, contracepție și dereglări de ciclu' },
  { category: 'Pediatrie', doctors: 2, topics: 'febră, tuse, erupții și diversificare' },
  { category: 'Cardiologie pediatrică', topics: 'sufluri, leșinuri și palpitații la copii' },
  { category: 'Otorinolaringologie (ORL)', topics: 'sinuzite, otite și amețeli' },
  { category: 'Hematologie', topics: 'anemii și vânătăi apărute din senin', tests: ['Analize de sânge'] },
  { category: 'Pneumologie', topics: 'astm, tuse care nu trece și apnee în somn', tests: ['Spirometrie'] },
  { category: 'Nefrologie', topics: 'creatinină crescută și boală cronică de rinichi' },
  { category: 'Neurologie', doctors: 2, topics: 'migrene, amorțeli și tremurături' },
  {
    category: 'Radiologie și imagistică medicală',
    topics: 'rezultate de RMN, CT și radiografii',
    tests: ['Radiografie', 'RMN', 'CT', 'Ecografie'],
  },
  {
    category: 'Oncologie',
    topics: 'rezultate de biopsie și a doua opinie asupra tratamentului',
  },
  {
    category: 'Ortopedie și traumatologie',
    doctors: 2,
    topics: 'dureri de genunchi, entorse și fracturi',
    supraCategory: 'traumatologie sportivă',
  },
  { category: 'Boli infecțioase', topics: 'febră prelungită, vaccinuri și hepatite' },
  { category: 'Endocrinologie', topics: 'noduli tiroidieni și tulburări hormonale' },
  { category: 'Diabet zaharat, nutriție și boli metabolice', topics: 'diabet, prediabet și insulină' },
  { category: 'Oftalmologie', topics: 'ochi roșii, dioptrii și vedere încețoșată' },
  { category: 'Reumatologie', topics: 'dureri articulare, artrită și gută', basePrice: 120 },
  { category: 'Medicină de familie', doctors: 3, topics: 'răceli, rețete, vaccinuri și analize de rutină' },
  { category: 'Psihiatrie', topics: 'depresie, insomnie și anxietate', basePrice: 90 },
  {
    category: 'Psihologie',
    topics: 'stres, relații și stimă de sine',
    profession: { prefix: 'Psih.', title: 'Psiholog' },
  },
  {
    category: 'Ortodonție',
    topics: 'aparate dentare și dinți înghesuiți',
    profession: dentist,
  },
  { category: 'Stomatologie', topics: 'dureri de dinți, carii și albire', profession: dentist },
  { category: 'Parodontologie', topics: 'gingii care sângerează și dinți mobili', profession: dentist },
  { category: 'Medicină de urgență', topics: 'arsuri, lovituri, intoxicații și ce poate aștepta până mâine' },
  {
    category: 'Audiologie și protezare auditivă',
    topics: 'scăderea auzului, țiuituri și proteze auditive',
    profession: { prefix: '', title: 'Audiolog' },
  },
  {
    category: 'Nutriție, diete, stil de viață',
    topics: 'slăbit sănătos, meniuri și intoleranțe',
    profession: { prefix: '', title: 'Nutriționist' },
  },
  {
    category: 'Farmacie',
    topics: 'interacțiuni între medicamente și doze',
    profession: { prefix: 'Farm.', title: 'Farmacist' },
  },
  {
    category: 'Medicină veterinară',
    topics: 'vaccinuri, paraziți și alimentația animalelor',
    profession: { prefix: 'Dr.', title: 'Medic veterinar' },
  },
  {
    category: 'Parenting',
    topics: 'crize de plâns, somn și începutul grădiniței',
    profession: { prefix: 'Psih.', title: 'Consilier parental' },
  },
];

/**
 * Splits on a comma followed by one space; an entry typed without that space would merge with its
 * neighbour.
 */
const listed = (names: string) => names.split(', ');
/**
 * Holds 24 names, as does the men's list. With the two alternating, first names start over at
 * position 48, where "Adela" returns with a different surname.
 */
const women = listed(
  'Adela, Alina, Anca, Andreea, Bianca, Camelia, Carmen, Daniela, Delia, Diana, Elena, Gabriela, Ioana, Irina, Iulia, Larisa, Lavinia, Mirela, Monica, Nicoleta, Roxana, Ruxandra, Simona, Teodora',
);
const men = listed(
  'Adrian, Andrei, Bogdan, Ciprian, Cristian, Dan, Dorin, Emil, Florin, George, Iulian, Liviu, Lucian, Marius, Mihai, Octavian, Paul, Petru, Radu, Răzvan, Sergiu, Silviu, Ștefan, Victor',
);
const surnames = listed(
  'Alunaru, Arțăreanu, Bărăganu, Buștenaru, Câmpulean, Cerbureanu, Cireșeanu, Colinaru, Cornățeanu, Crângașu, Dealeanu, Dumbrăvescu, Fagurescu, Fântânaru, Frăsinescu, Ghindaru, Gorunescu, Hribeanu, Iazăreanu, Jneapănu, Lăstăreanu, Lespezeanu, Lunceanu, Măceșeanu, Măgureanu, Meșteacănu, Mureanu, Nucșoreanu, Ostroveanu, Pârâianu, Pietrișanu, Plopeanu, Poienescu, Potecaru, Răchițeanu, Râureanu, Sălcianu, Scorușeanu, Stejăreanu, Stupinaru, Șesanu, Șuvițeanu, Teianu, Tufănaru, Ulmeanu, Vâlceleanu, Viișoreanu, Zăpodeanu, Zmeureanu, Zorileanu, Ienupăreanu',
);
const towns = listed(
  'București, Cluj-Napoca, Iași, Timișoara, Brașov, Constanța, Sibiu, Craiova, Oradea, Galați, Târgu Mureș, Suceava, Ploiești, Arad, Baia Mare',
);
/**
 * All of these also appear in towns, but the two lists are drawn from separately, so a doctor may
 * work far from where they studied.
 */
const universityTowns = listed('București, Cluj-Napoca, Iași, Timișoara, Craiova, Târgu Mureș');
const workplaces = [
  'Clinica Izvorul',
  'Centrul Medical Aurora',
  'Policlinica Grădina Veche',
  'Clinica Trei Brazi',
  'Centrul Medical Podul Alb',
  'Cabinet medical individual',
  'Clinica Răsărit',
];
const streets = ['Str. Teilor', 'Str. Morii', 'Bd. Castanilor', 'Str. Livezii', 'Calea Viilor'];

/** Repeated titles are chosen more often. */
const titles = ['Medic Primar', 'Medic Specialist', 'Medic Primar', 'Medic Specialist', 'Medic Rezident'];

const promises = [
  'Explic pe înțelesul tuturor și îți spun limpede când este nevoie de un consult.',
  'Trimite-mi și analizele pe care le ai deja, ca să pot răspunde cât mai exact.',
  'Cred în răspunsuri scurte, clare și fără termeni complicați.',
  'Dacă simptomele sunt severe sau au apărut brusc, mergi întâi la camera de gardă.',
  'Îți răspund cu plăcere și dacă vrei doar să te liniștești.',
];

/**
 * The defaults are spread first so that the later keys win. The fee is 40% of the price, rounded:
 * 120 gives 48 and 90 gives 36. Setting videoConsultationBasePrice to undefined hides whatever
 * default the spread brought in.
 */
const ownTariff = (basePrice: number): PriceSettings => ({
  ...DefaultPriceSettings,
  videoConsultationBasePrice: undefined,
  basePrice,
  baseFee: Math.round(basePrice * 0.4),
});

export function furtherDoctors(): DoctorProfile[] {
  // Created inside the function, so a new call starts again from the same number instead of
  // continuing the draws of the previous call.
  const dice = new Dice(3551);

  // Repeats a row by reference, not by copy, which is fine as long as the mapping below only reads
  // it.
  return specialties
    .flatMap((specialty) => Array.from({ length: specialty.doctors ?? 1 }, () => specialty))
    .map(({ category, topics, supraCategory, profession, tests, basePrice }, index): DoctorProfile => {
      // Even positions take a woman's name and odd ones a man's. Halving the position then walks
      // each list without gaps: position 3 gives men[1], "Andrei", with surnames[3], "Buștenaru".
      const names = index % 2 ? men : women;
      // Cycles from 01 to 24. As 24 is even, women keep odd portrait numbers and men even ones
      // after the wrap; a cycle of odd length would mix them up.
      const portrait = String((index % 24) + 1).padStart(2, '0');
      // Rows with a profession skip this draw altogether, so adding a profession to a row also
      // moves the draws that follow.
      const title = profession ? 'Altă titulatură' : dice.pick(titles);
      // Residents get a short career; all others, including those with a profession, use the
      // longer range.
      const experience = title === 'Medic Rezident' ? dice.between(2, 5) : dice.between(7, 33);
      // Counted back from a fixed year, not from today. Ten years of experience gives 2014, and
      // the degree then starts six years earlier, in 2008.
      const graduation = 2024 - experience;
      const helped = title === 'Medic Rezident' ? dice.between(0, 25) : dice.between(30, 900);
      // Kept as a fraction, since the badge compares it with 0.9 and the votes are multiplied by
      // it.
      const thumbsRatio = dice.between(84, 100) / 100;
      const asked = dice.pick(['Răspund cel mai des la întrebări despre', 'Mă poți întreba despre']);

      // Half of those helped are taken to have voted: 200 helped at a ratio of 0.95 gives 95
      // thumbs up, 5 down and 50 thanks. Response times are multiples of half an hour, so a draw
      // of 3 means 90 minutes. Positions 6, 13, 20 and so on have no picture, which keeps that
      // case present in the data. Repeated status values make green the likeliest and orange the
      // rarest.
      return {
        prefix: profession?.prefix ?? 'Dr.',
        firstName: names[Math.floor(index / 2) % names.length]!,
        lastName: surnames[index % surnames.length]!,
        titleCategory: title,
        category,
        supraCategory: dice.between(0, 1) ? supraCategory : undefined,
        profilePicture: index % 7 === 6 ? undefined : `/profile-picture/doctors/portrait-${portrait}.svg`,
        location: dice.pick(towns),
        about: `${profession?.title ?? title}, cu o experiență de ${inYears(experience, true)}. ${asked} ${topics}.\n\n${dice.pick(promises)}`,
        summary: { specialty: category, title: profession?.title ?? title, experience },
        status: dice.pick(['green', 'green', 'green', 'red', 'red', 'orange']),
        currentWorkPlace: [
          { workplace: dice.pick(workplaces), address: `${dice.pick(streets)} nr. ${dice.between(1, 90)}` },
        ],
        education: [
          {
            university: `Universitatea din ${dice.pick(universityTowns)}`,
            degree: 'Licență',
            startDate: String(graduation - 6),
            endDate: String(graduation),
          },
        ],
        badges: {
          greatFeedback: { enabled: thumbsRatio >= 0.9, thumbsRatio },
          fastResponses: { meanResponseTime: dice.between(1, 40) * 30 * MINUTE },
          manyPatients: { noPatients: helped },
        },
        activity: {
          helped,
          thumbsUps: Math.round((helped / 2) * thumbsRatio),
          thumbsDowns: Math.round((helped / 2) * (1 - thumbsRatio)),
          endorsements: dice.between(0, 9),
          thanks: Math.round(helped / 4),
        },
        medicalTests: tests && interpretationsOf(tests),
        priceSettings: basePrice ? ownTariff(basePrice) : undefined,
      };
    });
}
