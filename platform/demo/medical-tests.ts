/*
 * Expands a hand-written price table into MedicalTest records and lets a doctor's profile select
 * from them by Romanian name. The expansion runs once, when the module loads, and works out ids,
 * prices and icons on the way. interpretationsOf then reads the finished records and hands back
 * their ids, so a profile and the list point at the same tests. Ids are built from the Romanian
 * texts, so rewording one of those texts also changes the id.
 */
import type { DoctorMedicalTest } from '../../model/records/doctor-profile';
import type { BilingualText, InterpretationType, MedicalTest } from '../../model/records/medical-test';
import { SupportedInterpretationTypes } from '../../model/tables/interpretations';
import { cardiologist, demoId } from './demo-values';

/**
 * Order matters here: the first supported type is used as report and the second as imaging. The
 * names are kept as the same objects, not copied, because the icon lookup below compares them by
 * identity. The cast is not checked at run time.
 */
const [report, imaging] = SupportedInterpretationTypes.map(({ name }) => name) as [
  BilingualText,
  BilingualText,
];

/**
 * The id joins the list text and the type name, so two price lists for one type need different
 * list texts. The euro-side price is a fifth of the lei price, so 50 lei gives 10. The name must
 * be one of the objects taken from SupportedInterpretationTypes; an equal copy would not be found
 * and reading icon would throw.
 */
const interpretation = (name: BilingualText, lei: number, fee: number, list: string): InterpretationType => ({
  _id: demoId(`${list} ${name.ro}`),
  name,
  price: { ro: lei, en: lei / 5 },
  fee,
  icon: SupportedInterpretationTypes.find((type) => type.name === name)!.icon,
});

/**
 * Position in this table becomes the index of the test. The Romanian test names must differ from
 * each other, since they seed the ids.
 */
const catalogue: {
  name: BilingualText;
  /**
   * A subtype may repeat under different tests, as Genunchi does for X-ray and MRI, because its id
   * also includes the test name.
   */
  subtypes: BilingualText[];
  report: [price: number, fee: number];
  /**
   * Leave this out for tests that have no images to interpret; the record then gets the report
   * interpretation alone.
   */
  imaging?: [price: number, fee: number];
}[] = [
  {
    name: { ro: 'Analize de sânge', en: 'Blood tests' },
    subtypes: [
      { ro: 'Hemoleucogramă', en: 'Complete blood count' },
      { ro: 'Biochimie', en: 'Biochemistry' },
      { ro: 'Profil lipidic', en: 'Lipid panel' },
      { ro: 'Hormoni tiroidieni', en: 'Thyroid hormones' },
      { ro: 'Markeri tumorali', en: 'Tumour markers' },
    ],
    report: [50, 20],
  },
  {
    name: { ro: 'Analize de urină', en: 'Urine tests' },
    subtypes: [
      { ro: 'Sumar de urină', en: 'Urinalysis' },
      { ro: 'Urocultură', en: 'Urine culture' },
    ],
    report: [40, 16],
  },
  {
    name: { ro: 'Electrocardiogramă (EKG)', en: 'Electrocardiogram (ECG)' },
    subtypes: [
      { ro: 'EKG de repaus', en: 'Resting ECG' },
      { ro: 'Holter EKG', en: 'Holter monitoring' },
      { ro: 'Test de efort', en: 'Stress test' },
    ],
    report: [60, 25],
  },
  {
    name: { ro: 'Ecografie', en: 'Ultrasound' },
    subtypes: [
      { ro: 'Abdominală', en: 'Abdominal' },
      { ro: 'Cardiacă', en: 'Cardiac' },
      { ro: 'Tiroidiană', en: 'Thyroid' },
      { ro: 'Mamară', en: 'Breast' },
    ],
    report: [60, 25],
    imaging: [100, 45],
  },
  {
    name: { ro: 'Radiografie', en: 'X-ray' },
    subtypes: [
      { ro: 'Torace', en: 'Chest' },
      { ro: 'Coloană vertebrală', en: 'Spine' },
      { ro: 'Genunchi', en: 'Knee' },
      { ro: 'Dentară panoramică', en: 'Panoramic dental' },
    ],
    report: [50, 20],
    imaging: [90, 40],
  },
  {
    name: { ro: 'RMN', en: 'MRI' },
    subtypes: [
      { ro: 'Cerebral', en: 'Brain' },
      { ro: 'Coloană cervicală', en: 'Cervical spine' },
      { ro: 'Coloană lombară', en: 'Lumbar spine' },
      { ro: 'Genunchi', en: 'Knee' },
      { ro: 'Abdomen', en: 'Abdomen' },
    ],
    report: [70, 30],
    imaging: [150, 70],
  },
  {
    name: { ro: 'CT', en: 'CT scan' },
    subtypes: [
      { ro: 'Craniu', en: 'Head' },
      { ro: 'Torace', en: 'Chest' },
      { ro: 'Abdomen și pelvis', en: 'Abdomen and pelvis' },
    ],
    report: [70, 30],
    imaging: [150, 70],
  },
  {
    name: { ro: 'Endoscopie digestivă', en: 'Digestive endoscopy' },
    subtypes: [
      { ro: 'Gastroscopie', en: 'Gastroscopy' },
      { ro: 'Colonoscopie', en: 'Colonoscopy' },
    ],
    report: [60, 25],
    imaging: [120, 55],
  },
  {
    name: { ro: 'Spirometrie', en: 'Spirometry' },
    subtypes: [
      { ro: 'Simplă', en: 'Simple' },
      { ro: 'Cu bronhodilatator', en: 'With bronchodilator' },
    ],
    report: [50, 20],
  },
  {
    name: { ro: 'Examen anatomopatologic', en: 'Histopathology' },
    subtypes: [
      { ro: 'Biopsie', en: 'Biopsy' },
      { ro: 'Piesă operatorie', en: 'Surgical specimen' },
    ],
    report: [80, 35],
  },
];

/**
 * After name and subtypes are taken out, prices holds just the report and imaging tuples, which
 * are spread into the lei and fee arguments.
 */
export const medicalTests = catalogue.map(({ name, subtypes, ...prices }, index): MedicalTest => {
  const interpretations = [interpretation(report, ...prices.report, name.ro)];
  if (prices.imaging) interpretations.push(interpretation(imaging, ...prices.imaging, name.ro));
  const test: MedicalTest = {
    _id: demoId(`test ${name.ro}`),
    index,
    name,
    subtypes: subtypes.map((subtype, at) => ({
      _id: demoId(`${name.ro} ${subtype.ro}`),
      index: at,
      name: subtype,
    })),
    interpretation: interpretations,
  };
  // Ultrasound is the one test with a variant: the listed cardiologist charges 80 for the report
  // instead of 60, and 140 for imaging instead of 100. The standard prices stay on the test itself
  // for other doctors.
  if (name.ro !== 'Ecografie') return test;
  // Using a separate list text gives the variant's interpretations ids that differ from those of
  // the standard ultrasound prices.
  const cardiologists = 'Ecografie, medici cardiologi';
  return {
    ...test,
    variants: [
      {
        _id: demoId(cardiologists),
        name: 'Medici cardiologi',
        interpretation: [
          interpretation(report, 80, 35, cardiologists),
          interpretation(imaging, 140, 65, cardiologists),
        ],
        doctorsList: [cardiologist],
      },
    ],
  };
});

/**
 * Results follow catalogue order, not the order of names. A name that matches no test is skipped,
 * and a repeated name adds nothing.
 */
export const interpretationsOf = (names: string[], doctor = ''): DoctorMedicalTest[] =>
  medicalTests
    .filter(({ name }) => names.includes(name!.ro))
    .map(({ _id, subtypes, interpretation, variants }) => {
      // When a variant lists this doctor, its interpretation ids replace the standard ones rather
      // than being added to them. The subtypes are the same either way, and the doctor gets the
      // full set.
      const variant = variants?.find(({ doctorsList }) => doctorsList?.includes(doctor));
      return {
        medicalTestTypeId: _id,
        variant: variant?._id ?? '',
        interpretationTypeIds: (variant?.interpretation ?? interpretation)!.map((type) => type._id),
        medicalTestSubtypeIds: subtypes!.map((subtype) => subtype._id),
      };
    });
