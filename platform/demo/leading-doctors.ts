/*
 * Supplies a hand-written set of detailed doctor profiles, each showing a different mix of
 * optional features such as free answers, a virtual practice, video meetings, fee transfers and
 * contracts. Small helpers turn compact arguments into the repeated parts: dated education and
 * jobs, activity with matching badges, portrait paths and document stubs. The list is a function
 * because transfers, contracts and discount usages need dates relative to the moment, which the
 * caller provides through Times. Career years, by contrast, are fixed literals, so a profile's
 * stated experience does not grow with time and has to be edited by hand.
 */
import type {
  DoctorActivity,
  DoctorEducation,
  DoctorProfile,
  DoctorWorkExperience,
} from '../../model/records/doctor-profile';
import { ContractType } from '../../model/tables/contracts';
import { HOUR } from '../../model/tables/durations';
import { cardiologist, Times } from './demo-values';
import { interpretationsOf } from './medical-tests';

/**
 * Produces the date pair shared by education and jobs, as strings and not numbers. Leaving out the
 * end year means the period is still running: years(2014) gives "2014" and "Prezent", while
 * years(2002, 2014) gives "2002" and "2014". The word "Prezent" sits in the same field as a year,
 * so code that reads endDate must not assume it can be parsed as a number. The check is for
 * truthiness, so an end year of 0 would also count as still running.
 */
const years = (from: number, to?: number) => ({ startDate: `${from}`, endDate: to ? `${to}` : 'Prezent' });
/**
 * Unlike a job, a degree must have an end year, so education never shows "Prezent". The degree
 * name comes last because it is usually left out and then becomes "Licență"; doctorates and the
 * psychologist's master's degree pass their own. A call such as degree('Facultatea de Medicină,
 * București', 2003, 2007, 'Doctorat') therefore reads as place, start, end, name. Both years are
 * plain numbers, so the compiler cannot notice when they are swapped.
 */
const degree = (university: string, from: number, to: number, name = 'Licență'): DoctorEducation => ({
  university,
  degree: name,
  ...years(from, to),
});
/**
 * Omitting the last argument marks the job as current. The lists are written newest first, and the
 * years join up: the cardiologist is a resident from 2005 to 2010, a specialist from 2010 to 2015
 * and a senior doctor since 2015. Current jobs here repeat a workplace that is also written out
 * under currentWorkPlace with its address. The two are not linked, so a renamed clinic has to be
 * changed in both places.
 */
const job = (workplace: string, position: string, from: number, to?: number): DoctorWorkExperience => ({
  workplace,
  position,
  ...years(from, to),
});

/**
 * Input for known, joining three activity counts with two figures that end up only in the badges.
 * Required removes the optional marker these counts may have in DoctorActivity, so forgetting one
 * is a compile error instead of an undefined patient count in a badge. Other activity fields, such
 * as thanks or endorsements, are not accepted in a literal passed to known; to show them for these
 * doctors, widen this Pick first, and the rest pattern in known will then carry them through.
 */
interface Work extends Required<Pick<DoctorActivity, 'helped' | 'thumbsUps' | 'thumbsDowns'>> {
  /**
   * Share of positive votes as a fraction from 0 to 1, not a percentage. It is written by hand
   * next to the counts and not computed from them, so change them together: 612 up and 11 down is
   * 612 / 623, about 0.98. A doctor with no negative votes, such as the neonatologist with 47 up
   * and 0 down, has exactly 1.
   */
  thumbsRatio: number;
  /** Average response time, in hours. */
  hours: number;
}
/**
 * Splits one flat record into the two profile fields that describe a doctor's track record. The
 * rest pattern takes thumbsRatio and hours out, so activity holds just the counts, and helped is
 * reused for the patient badge so that the two figures cannot drift apart. The feedback badge is
 * on from 0.9 upwards, the limit also used for the generated doctors: the urologist's 0.88 leaves
 * it off, yet the ratio is still stored. Callers spread the result into a profile, so an activity
 * or badges key written after that spread would replace it whole.
 */
const known = ({ thumbsRatio, hours, ...activity }: Work): Pick<DoctorProfile, 'activity' | 'badges'> => ({
  activity,
  badges: {
    greatFeedback: { enabled: thumbsRatio >= 0.9, thumbsRatio },
    fastResponses: { meanResponseTime: hours * HOUR },
    manyPatients: { noPatients: activity.helped },
  },
});

/**
 * Takes the number as a string to keep the leading zero: '03' gives portrait-03.svg, while a
 * numeric 3 would point to portrait-3.svg. The path pattern is the same as for the generated
 * doctors, who use 01 to 24, so a portrait seen here can appear again there. Within this list no
 * number is used twice, and women have odd numbers and men even ones, as in the generated set;
 * keep to that when adding a profile.
 */
const portrait = (number: string) => `/profile-picture/doctors/portrait-${number}.svg`;

/**
 * Stub for an uploaded identity card, permit, certificate or contract. It has no verified flag, so
 * a document counts as verified only where the profile adds one; the dermatologist's permit is
 * left without it and shows a paper still waiting for approval. Most uses spread it into a new
 * object, but that permit is this very object. Treat it as read-only: writing to that profile's
 * permit would change the constant, and with it the documents built by later calls.
 */
const paper = { type: 'application/pdf', fileId: 'document.pdf' };
/**
 * Same file as the document stub, but the media type is stored under fileType instead of type, so
 * the two cannot stand in for each other. It is spread into the invoice data of transfers made
 * under the SRL and PFA contracts. The PERSOANA_FIZICA transfer leaves it out and instead carries
 * a tax percentage and a net amount: 10% off 1005 is 904.5, written as 904.
 */
const invoice = { fileType: 'application/pdf', fileId: 'document.pdf' };

/**
 * Builds new profiles on each call. Several fields must agree by hand. activeContractDocument has
 * to name a key present in documents, such as contractV3. Transfers run oldest first, and a second
 * one starts where the previous was made: the cardiologist's first is dated 95 days ago and her
 * next period begins 95 days ago. A committed transfer is also verified and has a committedDate a
 * few days after its date, hence a smaller daysAgo argument. Discounts are fractions, so 0.2 takes
 * off a fifth and 1 the whole price.
 */
export const leadingDoctors = ({ daysAgo, inDays }: Times): DoctorProfile[] => [
  {
    firstName: 'Ilinca',
    lastName: 'Brădescu',
    titlePrefix: 'Conf.',
    titleCategory: 'Medic Primar',
    category: 'Medicină internă',
    supraCategory: 'ecografie generală, boli autoimune',
    profilePicture: portrait('03'),
    location: 'București',
    about:
      'Sunt medic primar de medicină internă și, de aproape treizeci de ani, omul la care ajung pacienții cu „analize ciudate” și fără un diagnostic.\n\nÎmi place să pun cap la cap simptomele, tratamentele și rezultatele vechi. Scrie-mi de când au început problemele, ce medicamente iei și ce boli sunt în familie, iar eu îți spun ce este urgent, ce poate aștepta și la ce specialist merită să mergi.',
    summary: { specialty: 'Medicină internă', title: 'Medic primar', experience: 28 },
    status: 'green',
    currentWorkPlace: [
      { workplace: 'Clinica Izvorul', address: 'Str. Teilor nr. 12, București', phone: '0300 000 112' },
      { workplace: 'Policlinica Grădina Veche', address: 'Bd. Castanilor nr. 40, București' },
    ],
    workExperience: [
      job('Clinica Izvorul', 'Medic primar', 2014),
      job('Spitalul Municipal', 'Medic specialist', 2002, 2014),
    ],
    education: [
      degree('Facultatea de Medicină, București', 1991, 1997),
      degree('Facultatea de Medicină, București', 2003, 2007, 'Doctorat'),
    ],
    papers: [
      { title: 'Anemia la vârstnic: de la simptom la cauză', authors: 'I. Brădescu și colaboratorii' },
      { title: 'Febra prelungită de cauză neprecizată', authors: 'I. Brădescu' },
    ],
    memberships: [{ institution: 'Colegiul Medicilor din România' }],
    medicalArticles: [
      { title: 'Cum te pregătești pentru analizele de sânge', url: 'https://example.org/analize-de-sange' },
    ],
    ...known({ helped: 1240, thumbsUps: 612, thumbsDowns: 11, thumbsRatio: 0.98, hours: 1.6 }),
    medicalTests: interpretationsOf(['Analize de sânge', 'Analize de urină', 'Ecografie', 'Radiografie']),
  },
  {
    firstName: 'Tudor',
    lastName: 'Izvoreanu',
    titleCategory: 'Medic Specialist',
    category: 'Dermatovenerologie',
    supraCategory: 'dermatoscopie',
    profilePicture: portrait('02'),
    location: 'Cluj-Napoca',
    about:
      'Mă ocup de acnee, eczeme, psoriazis și de alunițele care îngrijorează. O fotografie făcută la lumina zilei, de aproape și apoi de la distanță, îmi spune adesea mai mult decât o pagină de descriere.\n\nRăspund de obicei în aceeași zi.',
    summary: { specialty: 'Dermatovenerologie', title: 'Medic specialist', experience: 11 },
    social: { linkedInUrl: 'https://example.org/in/tudor.izvoreanu' },
    status: 'green',
    priceSettings: {
      basePrice: 80,
      baseFee: 32,
      followupPrice: 35,
      followupFee: 16,
      videoMeetingBasePrice: 220,
      videoMeetingFee: 110,
      videoMeetingFollowupPrice: 190,
      videoMeetingFollowupFee: 95,
    },
    currentWorkPlace: [
      { workplace: 'Centrul Dermatologic Lumina', address: 'Str. Livezii nr. 3, Cluj-Napoca' },
    ],
    workExperience: [job('Centrul Dermatologic Lumina', 'Medic specialist', 2019)],
    education: [degree('Facultatea de Medicină, Cluj-Napoca', 2007, 2013)],
    certifications: [{ title: 'Competență în dermatoscopie', issuer: 'Ministerul Sănătății' }],
    ...known({ helped: 534, thumbsUps: 240, thumbsDowns: 9, thumbsRatio: 0.96, hours: 2.7 }),
    medicalTests: interpretationsOf(['Examen anatomopatologic']),
    feeTransfers: [
      {
        date: daysAgo(1),
        amount: 1005,
        netAmount: 904,
        taxPercentage: 10,
        contractType: ContractType.PERSOANA_FIZICA,
        verified: false,
        committed: false,
        invoiceData: { numberOfQuestions: 31, startingDate: daysAgo(60) },
      },
    ],
    documents: {
      identityCard: { ...paper, verified: true },
      permit: paper,
      contractV2: {
        ...paper,
        verified: true,
        contractType: ContractType.PERSOANA_FIZICA,
        IBAN: 'RO23DEMO0000000000000102',
        IBANUpdatedAt: daysAgo(300),
      },
    },
    activeContractDocument: 'contractV2',
    onboarding: { status: true, updatedAt: daysAgo(320), note: 'Preferă să fie sunat după-amiaza.' },
  },
  {
    firstName: 'Raluca',
    lastName: 'Stânceanu',
    titleCategory: 'Medic Primar',
    category: 'Obstetrică-Ginecologie',
    supraCategory: 'infertilitate, ecografie de sarcină',
    profilePicture: portrait('05'),
    location: 'Iași',
    about:
      'Însoțesc femeile de la primele întrebări despre ciclu până la sarcină și menopauză. Nu există întrebări rușinoase: scrie-mi cu cuvintele tale.\n\nDacă ești însărcinată și ai sângerări, dureri puternice sau nu mai simți copilul, mergi imediat la spital și scrie-mi după aceea.',
    summary: { specialty: 'Obstetrică-Ginecologie', title: 'Medic primar', experience: 21 },
    status: 'green',
    currentWorkPlace: [{ workplace: 'Maternitatea Sfânta Ana', address: 'Str. Primăverii nr. 18, Iași' }],
    workExperience: [job('Maternitatea Sfânta Ana', 'Medic primar', 2011)],
    education: [degree('Facultatea de Medicină, Iași', 1997, 2003)],
    conferences: [
      { name: 'Congresul de medicină materno-fetală', organizer: 'Societatea de profil', location: 'Iași' },
    ],
    ...known({ helped: 876, thumbsUps: 455, thumbsDowns: 4, thumbsRatio: 0.99, hours: 4.2 }),
    medicalTests: interpretationsOf(['Analize de sânge', 'Ecografie']),
    feeTransfers: [
      {
        date: daysAgo(70),
        amount: 380,
        contractType: ContractType.SRL,
        verified: true,
        committed: true,
        committedDate: daysAgo(66),
        invoiceData: { ...invoice, numberOfQuestions: 17, startingDate: daysAgo(120) },
      },
      {
        date: daysAgo(2),
        amount: 640,
        contractType: ContractType.SRL,
        verified: false,
        committed: false,
        invoiceData: { ...invoice, numberOfQuestions: 29, startingDate: daysAgo(70) },
      },
    ],
    documents: {
      identityCard: { ...paper, verified: true },
      permit: { ...paper, verified: true },
      certificate: { ...paper, verified: true },
      contractV3: {
        ...paper,
        verified: true,
        contractType: ContractType.SRL,
        IBAN: 'RO93DEMO0000000000000103',
        IBANUpdatedAt: daysAgo(10),
        legalEntityName: 'Cabinet Stânceanu SRL',
      },
    },
    activeContractDocument: 'contractV3',
    forceShowContract: true,
  },
  {
    firstName: 'Horia',
    lastName: 'Prundeanu',
    titleCategory: 'Medic Primar',
    category: 'Urologie',
    profilePicture: portrait('04'),
    location: 'Timișoara',
    about:
      'Tratez pietrele la rinichi, infecțiile urinare care tot revin și problemele de prostată. Operez dimineața, așa că răspund mai ales seara.',
    summary: { specialty: 'Urologie', title: 'Medic primar', experience: 24 },
    status: 'red',
    currentWorkPlace: [{ workplace: 'Spitalul Dealul Verde', address: 'Calea Viilor nr. 7, Timișoara' }],
    education: [degree('Facultatea de Medicină, Timișoara', 1994, 2000)],
    ...known({ helped: 148, thumbsUps: 61, thumbsDowns: 8, thumbsRatio: 0.88, hours: 9 }),
    medicalTests: interpretationsOf(['Analize de urină', 'Ecografie']),
  },
  {
    firstName: 'Oana',
    lastName: 'Livădaru',
    titleCategory: 'Medic Primar',
    category: 'Pediatrie',
    supraCategory: 'alergii alimentare',
    profilePicture: portrait('07'),
    location: 'Brașov',
    about:
      'Sunt pediatru și mamă a trei copii. Știu cât de lungă e noaptea cu un copil care arde și cât ajută un răspuns calm.\n\nScrie-mi vârsta și greutatea copilului, cât a fost febra și ce i-ai dat deja. Pe platformă răspund gratuit.',
    summary: { specialty: 'Pediatrie', title: 'Medic primar', experience: 19 },
    status: 'green',
    freeAnswer: true,
    currentWorkPlace: [{ workplace: 'Clinica Puiul de Urs', address: 'Str. Carpaților nr. 22, Brașov' }],
    education: [degree('Facultatea de Medicină, Târgu Mureș', 1999, 2005)],
    ...known({ helped: 2210, thumbsUps: 980, thumbsDowns: 27, thumbsRatio: 0.97, hours: 5.5 }),
  },
  {
    firstName: 'Sorina',
    lastName: 'Luncașu',
    titleCategory: 'Medic Specialist',
    category: 'Neonatologie',
    profilePicture: portrait('09'),
    location: 'Constanța',
    about:
      'Mă ocup de nou-născuți, cei mai mulți născuți înainte de termen. Părinții îmi scriu despre alăptare, colici, somn și despre primele vaccinuri.',
    summary: { specialty: 'Neonatologie', title: 'Medic specialist', experience: 9 },
    status: 'green',
    virtualPractice: {
      enabled: true,
      status: false,
      username: 'sorina.luncasu',
      description: 'Bine ați venit în cabinetul meu! Revin din concediu în curând.',
      basePrice: 0,
      followupPrice: 0,
      discountCodes: [],
    },
    currentWorkPlace: [{ workplace: 'Maternitatea Farul', address: 'Bd. Mării nr. 5, Constanța' }],
    education: [degree('Facultatea de Medicină, Constanța', 2008, 2014)],
    ...known({ helped: 92, thumbsUps: 47, thumbsDowns: 0, thumbsRatio: 1, hours: 3.1 }),
  },
  {
    firstName: 'Vlad',
    lastName: 'Morărescu',
    titlePrefix: 'Asist.univ.',
    titleCategory: 'Medic Primar',
    category: 'Gastroenterologie',
    supraCategory: 'endoscopie digestivă',
    profilePicture: portrait('06'),
    location: 'Sibiu',
    about:
      'Arsuri, balonare, dureri după masă, rezultate de endoscopie greu de înțeles: despre ele primesc cele mai multe întrebări.\n\nÎți explic ce înseamnă rezultatul, ce poți schimba în alimentație și când chiar este nevoie de o investigație.',
    summary: { specialty: 'Gastroenterologie', title: 'Medic primar', experience: 17 },
    status: 'green',
    currentWorkPlace: [{ workplace: 'Centrul Medical Cibin', address: 'Str. Morii nr. 31, Sibiu' }],
    workExperience: [job('Centrul Medical Cibin', 'Medic primar', 2016)],
    education: [degree('Facultatea de Medicină, Cluj-Napoca', 2001, 2007)],
    papers: [{ title: 'Refluxul gastroesofagian fără tratament inutil', authors: 'V. Morărescu' }],
    ...known({ helped: 687, thumbsUps: 301, thumbsDowns: 14, thumbsRatio: 0.95, hours: 1.9 }),
    medicalTests: interpretationsOf(['Endoscopie digestivă', 'Analize de sânge']),
  },
  {
    firstName: 'Ana',
    lastName: 'Pădureanu',
    titlePrefix: 'Lect.',
    titleCategory: 'Medic Primar',
    category: 'Cardiologie',
    supraCategory: 'ecocardiografie, tulburări de ritm',
    profilePicture: portrait('01'),
    location: 'București',
    phone: '0700 000 108',
    about:
      'Sunt medic primar cardiolog și mă ocup mai ales de tensiune, palpitații și tulburări de ritm.\n\nCei mai mulți dintre cei care îmi scriu sunt speriați, iar inima lor este sănătoasă. Îți explic ce arată EKG-ul sau ecografia, ce merită urmărit acasă și care sunt semnele pentru care nu trebuie să aștepți: durere în piept care nu trece, leșin, lipsă de aer apărută brusc. Pentru acestea sună la 112.',
    summary: { specialty: 'Cardiologie', title: 'Medic primar', experience: 20 },
    social: {
      personalWebsiteUrl: 'https://example.org/cabinet-cardiologie',
    },
    status: 'green',
    videoMeeting: true,
    virtualPractice: {
      enabled: true,
      status: true,
      username: 'ana.padureanu',
      description:
        'Bine ai venit în cabinetul meu virtual! Aici îmi pot scrie pacienții pe care îi urmăresc deja. Atașează, te rog, ultima scrisoare medicală.',
      basePrice: 50,
      followupPrice: 20,
      discountCodes: [
        { code: 'INIMA20', discount: 0.2, active: true, usages: [{ usedAt: daysAgo(21) }] },
        { code: 'CONTROL', discount: 1, active: true, usages: [] },
        { code: 'TOAMNA40', discount: 0.4, active: false, usages: [{ usedAt: daysAgo(70) }] },
      ],
      remoteConsultation: {
        phoneCall: { enabled: true, price: 90, duration: 15 },
        videoCall: { enabled: true, price: 120, duration: 20 },
      },
    },
    currentWorkPlace: [
      {
        workplace: 'Centrul de Cardiologie Aurora',
        address: 'Str. Zorilor nr. 9, București',
        phone: '0300 000 108',
        website: 'https://example.org/aurora',
      },
    ],
    workExperience: [
      job('Centrul de Cardiologie Aurora', 'Medic primar', 2015),
      job('Spitalul Municipal', 'Medic specialist', 2010, 2015),
      job('Spitalul Municipal', 'Medic rezident', 2005, 2010),
    ],
    education: [
      degree('Facultatea de Medicină, București', 1999, 2005),
      degree('Facultatea de Medicină, București', 2011, 2015, 'Doctorat'),
    ],
    papers: [
      { title: 'Extrasistolele la inima sănătoasă', authors: 'A. Pădureanu, I. Brădescu' },
      { title: 'Monitorizarea tensiunii acasă: un ghid pentru pacienți', authors: 'A. Pădureanu' },
    ],
    conferences: [
      { name: 'Zilele aritmologiei', organizer: 'Societatea de Cardiologie', location: 'Sinaia' },
    ],
    certifications: [
      { title: 'Competență în ecocardiografie', issuer: 'Ministerul Sănătății' },
      { title: 'Suport vital avansat', issuer: 'Centrul de resuscitare' },
    ],
    memberships: [{ institution: 'Colegiul Medicilor din România' }],
    medicalArticles: [
      { title: 'Cum îți măsori corect tensiunea', url: 'https://example.org/tensiunea' },
      { title: 'Palpitațiile: când să te îngrijorezi', url: 'https://example.org/palpitatii' },
    ],
    ...known({ helped: 1032, thumbsUps: 498, thumbsDowns: 15, thumbsRatio: 0.97, hours: 1.4 }),
    medicalTests: interpretationsOf(
      ['Electrocardiogramă (EKG)', 'Ecografie', 'Analize de sânge'],
      cardiologist,
    ),
    feeTransfers: [
      {
        date: daysAgo(95),
        amount: 640,
        contractType: ContractType.PFA,
        verified: true,
        committed: true,
        committedDate: daysAgo(90),
        invoiceData: { ...invoice, numberOfQuestions: 29, startingDate: daysAgo(150) },
      },
      {
        date: daysAgo(40),
        amount: 418,
        contractType: ContractType.PFA,
        verified: true,
        committed: true,
        committedDate: daysAgo(36),
        invoiceData: { ...invoice, numberOfQuestions: 19, startingDate: daysAgo(95) },
      },
    ],
    documents: {
      identityCard: { ...paper, verified: true, expiryDate: inDays(900) },
      permit: { ...paper, verified: true, expiryDate: inDays(15) },
      certificate: { ...paper, verified: true },
      contractV3: {
        ...paper,
        verified: true,
        required: true,
        contractType: ContractType.PFA,
        IBAN: 'RO55DEMO0000000000000108',
        IBANUpdatedAt: daysAgo(200),
        legalEntityName: 'Pădureanu Ana PFA',
      },
    },
    activeContractDocument: 'contractV3',
    forceShowContract: true,
    onboarding: { status: true, updatedAt: daysAgo(390) },
    unreadNewsCount: 2,
  },
  {
    prefix: 'Psih.',
    firstName: 'Corina',
    lastName: 'Zăvoianu',
    titleCategory: 'Altă titulatură',
    category: 'Psihologie',
    supraCategory: 'psihoterapie cognitiv-comportamentală',
    profilePicture: portrait('11'),
    location: 'Oradea',
    about:
      'Lucrez cu adulți care trec prin anxietate, atacuri de panică, despărțiri sau epuizare la muncă. Uneori un mesaj bine gândit ajută; alteori e mai bine să vorbim față în față, în consultații video.\n\nDacă te gândești să-ți faci rău, sună acum la 112. Nu ești singur.',
    summary: { specialty: 'Psihologie clinică', title: 'Psiholog clinician', experience: 14 },
    status: 'green',
    videoMeeting: true,
    currentWorkPlace: [{ workplace: 'Cabinetul de psihologie Punte', address: 'Str. Salciei nr. 2, Oradea' }],
    education: [degree('Facultatea de Psihologie, Cluj-Napoca', 2008, 2010, 'Master')],
    ...known({ helped: 403, thumbsUps: 214, thumbsDowns: 5, thumbsRatio: 0.98, hours: 6.5 }),
  },
  {
    firstName: 'Matei',
    lastName: 'Ogoranu',
    titleCategory: 'Altă titulatură',
    category: 'Medicină veterinară',
    supraCategory: 'animale de companie',
    profilePicture: portrait('08'),
    location: 'Craiova',
    about:
      'Tratez câini, pisici și, din când în când, câte un iepure curajos. Trimite-mi o fotografie, greutatea animalului și ce mănâncă de obicei.',
    summary: { specialty: 'Medicină veterinară', title: 'Medic veterinar', experience: 13 },
    status: 'green',
    currentWorkPlace: [
      { workplace: 'Cabinetul veterinar Patru Lăbuțe', address: 'Str. Stejarului nr. 16, Craiova' },
    ],
    education: [degree('Facultatea de Medicină Veterinară, București', 2005, 2011)],
    ...known({ helped: 321, thumbsUps: 140, thumbsDowns: 9, thumbsRatio: 0.94, hours: 2.2 }),
  },
];
