/*
 * Pairs Romanian texts that come from data, such as specialties, doctors' titles, moods and
 * response times, with their English. The keys are the values as the data holds them, so renaming
 * a value in a table also means renaming its key here, or the screens fall back to Romanian. The
 * table belongs to the list in `start.ts`, which makes these texts available before `loadAll` is
 * called. A translation must not be empty, because `instant` takes an empty string for a missing
 * one: `Acum` is therefore a single space, which counts as found and shows no word.
 */
import { AMBASSADOR_LEVELS } from '@model/tables/ambassador-levels';

/**
 * The ambassador levels carry their own English, so a new level needs no entry typed in below.
 * Each level gives two pairs, one for its name and one for its description: two levels become four
 * pairs in one flat list, which `Object.fromEntries` turns into an object. If two levels share a
 * Romanian text, the English of the later one wins. The result is spread at the end of `records`,
 * so it also wins over an equal key written by hand above it. This runs once, when the module
 * loads, so a later change to the table would not show here.
 */
const ambassadorLevels = Object.fromEntries(
  AMBASSADOR_LEVELS.flatMap(({ name, nameEn, description, descriptionEn }) => [
    [name, nameEn],
    [description, descriptionEn],
  ]),
);

/** The texts that reach the screens from records and tables. */
export const records: Record<string, string> = {
  // Specialties
  'Medicină internă': 'Internal medicine',
  Dermatovenerologie: 'Dermatology and venereology',
  'Obstetrică-Ginecologie': 'Obstetrics and gynaecology',
  Urologie: 'Urology',
  Pediatrie: 'Paediatrics',
  Neonatologie: 'Neonatology',
  Gastroenterologie: 'Gastroenterology',
  'Gastroenterologie pediatrică': 'Paediatric gastroenterology',
  Cardiologie: 'Cardiology',
  'Cardiologie pediatrică': 'Paediatric cardiology',
  'Otorinolaringologie (ORL)': 'Ear, nose and throat (ENT)',
  Hematologie: 'Haematology',
  'Medicină de laborator': 'Laboratory medicine',
  Pneumologie: 'Pulmonology',
  'Pneumologie pediatrică': 'Paediatric pulmonology',
  Nefrologie: 'Nephrology',
  'Nefrologie pediatrică': 'Paediatric nephrology',
  Neurologie: 'Neurology',
  'Neurologie pediatrică': 'Paediatric neurology',
  Neurochirurgie: 'Neurosurgery',
  Radioterapie: 'Radiotherapy',
  'Radiologie și imagistică medicală': 'Radiology and medical imaging',
  Oncologie: 'Oncology',
  'Oncologie și hematologie pediatrică': 'Paediatric oncology and haematology',
  'Ortopedie și traumatologie': 'Orthopaedics and traumatology',
  'Ortopedie pediatrică': 'Paediatric orthopaedics',
  'Recuperare medicală': 'Medical rehabilitation',
  'Boli infecțioase': 'Infectious diseases',
  Endocrinologie: 'Endocrinology',
  Epidemiologie: 'Epidemiology',
  'Alergologie si Imunologie Clinică': 'Allergy and clinical immunology',
  'Diabet zaharat, nutriție și boli metabolice': 'Diabetes, nutrition and metabolic diseases',
  'Chirurgie generală': 'General surgery',
  'Chirurgie vasculară': 'Vascular surgery',
  'Chirurgie cardiovasculară': 'Cardiovascular surgery',
  'Chirurgie plastică - microchirurgie reconstructivă': 'Plastic surgery - reconstructive microsurgery',
  'Chirurgie pediatrică': 'Paediatric surgery',
  'Chirurgie oncologică': 'Surgical oncology',
  'Chirurgie toracică': 'Thoracic surgery',
  Oftalmologie: 'Ophthalmology',
  Reumatologie: 'Rheumatology',
  'Medicină de familie': 'Family medicine',
  'Medicină generală': 'General medicine',
  'Anestezie și terapie intensivă': 'Anaesthesia and intensive care',
  Psihiatrie: 'Psychiatry',
  'Psihiatrie pediatrică': 'Child psychiatry',
  Psihologie: 'Psychology',
  'Anatomie patologică': 'Anatomical pathology',
  'Chirurgie orală si maxilo-facială': 'Oral and maxillofacial surgery',
  'Chirurgie dento-alveolară': 'Dentoalveolar surgery',
  Ortodonție: 'Orthodontics',
  Stomatologie: 'Dentistry',
  Parodontologie: 'Periodontology',
  'Protetică dentară': 'Prosthodontics',
  'Genetică medicală': 'Medical genetics',
  'Geriatrie și gerontologie': 'Geriatrics and gerontology',
  'Expertiză medicală': 'Work capacity assessment',
  'Medicină sportivă': 'Sports medicine',
  'Medicină nucleară': 'Nuclear medicine',
  'Medicină de urgență': 'Emergency medicine',
  Dietetică: 'Dietetics',
  'Audiologie și protezare auditivă': 'Audiology and hearing aids',
  'Nutriție, diete, stil de viață': 'Nutrition, diets and lifestyle',
  Farmacie: 'Pharmacy',
  'Medicină veterinară': 'Veterinary medicine',
  Parenting: 'Parenting',

  // Main types of doctors
  Veterinari: 'Veterinarians',
  Psihologi: 'Psychologists',
  Stomatologi: 'Dentists',
  Nutriție: 'Nutrition',
  Farmaciști: 'Pharmacists',
  Audiologi: 'Audiologists',

  // Doctors' titles and status
  'Medic Primar': 'Consultant doctor',
  'Medic Specialist': 'Specialist doctor',
  'Medic Rezident': 'Resident doctor',
  'Medic Generalist': 'General practitioner',
  'Altă titulatură': 'Other title',
  Academician: 'Academician',
  'Asistent universitar': 'Assistant lecturer',
  Conferențiar: 'Associate professor',
  Lector: 'Lecturer',
  'Doctor docent': 'Doctor of science',
  Disponibil: 'Available',
  'Acceptă Programări': 'Accepts appointments',
  'Indisponibil Momentan': 'Temporarily unavailable',

  // The entries that stand among the doctors
  'Nu cunoști specialitatea?': "Don't know the specialty?",
  'Selectează această opțiune și noi vom trimite întrebarea ta către specialitatea potrivită':
    'Choose this option and we will send your question to the right specialty',
  'Interpretare analize': 'Medical test interpretation',
  'Selectează această opțiune și noi vom trimite analizele tale către medicul potrivit':
    'Choose this option and we will send your test results to the right doctor',
  'Primul doctor disponibil': 'First available doctor',
  'Selectează această opțiune și vei primi un răspuns rapid de la primul doctor disponibil':
    'Choose this option and you will get a quick answer from the first available doctor',

  // Interpretations of medical tests
  'Ex: analize de laborator, grafice (EKG), interpretări scrise etc.':
    'E.g. lab results, charts (ECG), written interpretations, etc.',
  'Ex: RMN/CT (fișiere speciale DICOM), radiografii, endoscopii etc.':
    'E.g. MRI/CT (special DICOM files), X-rays, endoscopies, etc.',

  // Patients
  Bărbat: 'Man',
  Femeie: 'Woman',
  Mascul: 'Male',
  Femelă: 'Female',
  Necunoscut: 'Unknown',
  Altul: 'Other',
  '🙂 Bine dispus': '🙂 In good spirits',
  '😐 Normal': '😐 Normal',
  '😢 Trist': '😢 Sad',
  '😕 Confuz': '😕 Confused',
  '😖 Frustrat': '😖 Frustrated',
  '😠 Nervos': '😠 Angry',
  '😟 Îngrijorat': '😟 Worried',
  '😰 Panicat': '😰 Panicked',

  // Response times
  '<30 minute': '<30 minutes',
  '<1 oră': '<1 hour',
  '<2 ore': '<2 hours',
  '2-4 ore': '2-4 hours',
  '3-6 ore': '3-6 hours',
  '5-10 ore': '5-10 hours',
  '8-16 ore': '8-16 hours',
  '10-24 ore': '10-24 hours',
  '12-36 ore': '12-36 hours',
  '1-3 zile': '1-3 days',
  '2-4 zile': '2-4 days',
  '3-6 zile': '3-6 days',
  '5-10 zile': '5-10 days',
  '1-2 săptămâni': '1-2 weeks',
  '>2 săptămâni': '>2 weeks',

  // Times; the English ones carry their own "ago", which Romanian writes as a first word
  Acum: ' ',
  secunde: 'seconds',
  'o secundă': 'one second',
  minute: 'minutes',
  'un minut': 'one minute',
  ore: 'hours',
  'o oră': 'one hour',
  zile: 'days',
  'o zi': 'one day',
  luni: 'months',
  'o lună': 'one month',
  ani: 'years',
  'un an': 'one year',
  'A expirat': 'Expired',
  'Consultația video a expirat.': 'The video consultation has expired.',

  // Notification options
  'Notificări întrebări de tipul "Primul doctor disponibil"':
    'Notifications of "First available doctor" questions',
  'Vei fi anunțat atunci când ți se adresează o întrebare de tipul "Primul doctor disponibil"':
    'You will be notified when you are sent a "First available doctor" question',
  'Informații activitate cont': 'Account activity',
  'Vei fi anunțat atunci când doctorul îți răspunde la întrebare':
    'You will be notified when the doctor answers your question',
  'Vei fi anunțat atunci când ți se adresează o întrebare':
    'You will be notified when you are sent a question',
  'Informații utile, știri și promoții': 'Useful information, news and offers',
  'Te vom ține la curent cu informații utile, știri și promoții legate de platforma Kelvora':
    'We will keep you up to date with useful information, news and offers about the Kelvora platform',

  ...ambassadorLevels,
};
