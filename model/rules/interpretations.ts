/*
 * Turns the tests and images chosen in the question form into the records stored with a question,
 * with the names of the choices, the price and the doctor's fee. The fees stored this way are what
 * is later added up for the whole question.
 */
import type { Question, QuestionMedicalImagistic, QuestionMedicalTest } from '../records/question';
import type { MedicalImagisticEntry, MedicalTestEntry, SupportedMedicalTest } from '../records/question-form';

/**
 * Without a chosen test, or without a price or fee in it, the amount is 0.
 */
const worthOf = (test: SupportedMedicalTest | null, count = 1) => ({
  price: (test?.interpretation.price?.ro ?? 0) * count,
  fee: (test?.interpretation.fee ?? 0) * count,
});

export const orderedTest = ({
  medicalTestType,
  medicalTestSubtype,
  files,
}: MedicalTestEntry): QuestionMedicalTest => ({
  medicalTestType: medicalTestType?.name,
  medicalTestSubtype: medicalTestSubtype?.name,
  interpretationType: medicalTestType?.interpretation.name,
  files,
  ...worthOf(medicalTestType),
});

export const orderedImaging = (entry: MedicalImagisticEntry): QuestionMedicalImagistic => {
  const { medicalImagisticType, medicalImagisticSubtype, files, archive, uploadLink, uploadLinkInfo } = entry;
  // Price and fee apply per subtype: with three subtypes a fee of 20 becomes 60, and without any
  // it is 0. Subtypes without a name drop out of the list of names but still count here.
  return {
    medicalImagisticType: medicalImagisticType?.name,
    medicalImagisticSubtype: medicalImagisticSubtype?.flatMap(({ name }) => name ?? []),
    interpretationType: medicalImagisticType?.interpretation.name,
    ...{ files, archive, uploadLink, uploadLinkInfo },
    ...worthOf(medicalImagisticType, medicalImagisticSubtype?.length ?? 0),
  };
};

/**
 * Missing lists and entries without a fee add nothing to the sum.
 */
export const interpretationFee = ({
  medicalTests = [],
  medicalImagistics = [],
}: Pick<Question, 'medicalTests' | 'medicalImagistics'>): number =>
  [...medicalTests, ...medicalImagistics].reduce((sum, { fee = 0 }) => sum + fee, 0);
