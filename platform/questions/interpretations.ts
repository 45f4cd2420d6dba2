import type { MedicalTestSubtype } from '../../model/records/medical-test';
import type { QuestionMedicalImagistic, QuestionMedicalTest } from '../../model/records/question';
import type {
  MedicalImagisticEntry,
  MedicalTestEntry,
  SupportedMedicalTest,
} from '../../model/records/question-form';
import { allTests, interpretationOffer, supportedTests } from '../../model/rules/supported-tests';
import type { Backend } from '../backend';
import { refused } from '../ddp/shapes';
import type { CheckedForm } from './question-form';

type Chosen = CheckedForm['medicalTests'][number]['medicalTestType'];

/** The form's entries as the platform's own catalogue has them, with its names, prices and fees. */
export function interpretationsOf(
  { users, medicalTests: catalogue }: Backend,
  doctorId: string,
  form: CheckedForm,
): { medicalTests: MedicalTestEntry[]; medicalImagistics: MedicalImagisticEntry[] } {
  const doctor = users.get(doctorId);
  const tests = doctor ? supportedTests(doctor, catalogue.find()) : allTests(doctorId, catalogue.find());
  const offer = interpretationOffer(tests);

  const offered = (chosen: Chosen): SupportedMedicalTest => {
    const found = offer.find(
      ({ name, interpretation }) =>
        name.ro === chosen?.name.ro && interpretation._id === chosen.interpretation._id,
    );
    if (!found) throw refused();
    return found;
  };
  const offeredSubtype = (
    { subtypes }: SupportedMedicalTest,
    chosen: { _id: string } | undefined,
  ): MedicalTestSubtype => {
    const found = subtypes.find(({ _id }) => _id === chosen?._id);
    if (!found) throw refused();
    return found;
  };

  return {
    medicalTests: (form.medicalTestsInterpretation ? form.medicalTests : []).map(
      ({ medicalTestType, medicalTestSubtype, files = [] }) => {
        const type = offered(medicalTestType);
        return { medicalTestType: type, medicalTestSubtype: offeredSubtype(type, medicalTestSubtype), files };
      },
    ),
    medicalImagistics: (form.medicalImagisticsInterpretation ? form.medicalImagistics : []).map((entry) => {
      const type = offered(entry.medicalImagisticType);
      const isUploaded = entry.uploadMode === 'upload';
      if (isUploaded ? !entry.archive.length : !entry.uploadLink) throw refused();
      return {
        ...entry,
        medicalImagisticType: type,
        medicalImagisticSubtype: (entry.medicalImagisticSubtype ?? []).map((subtype) =>
          offeredSubtype(type, subtype),
        ),
        // The patient may have tried both ways; the chosen one counts.
        archive: isUploaded ? entry.archive : [],
        uploadLink: isUploaded ? '' : entry.uploadLink!,
        uploadLinkInfo: isUploaded ? '' : (entry.uploadLinkInfo ?? ''),
      };
    }),
  };
}

/** The doctor's part of an entry's price. */
export const feeOf = (test: SupportedMedicalTest | null, count = 1): number =>
  (test?.interpretation.fee ?? 0) * count;

const priceOf = (test: SupportedMedicalTest | null, count = 1): number =>
  (test?.interpretation.price?.ro ?? 0) * count;

/** As questions keep them. */
export const storedTest = ({
  medicalTestType,
  medicalTestSubtype,
  files,
}: MedicalTestEntry): QuestionMedicalTest => ({
  medicalTestType: medicalTestType?.name,
  medicalTestSubtype: medicalTestSubtype?.name,
  interpretationType: medicalTestType?.interpretation.name,
  files,
  price: priceOf(medicalTestType),
});

export const storedImaging = (entry: MedicalImagisticEntry): QuestionMedicalImagistic => {
  const { medicalImagisticType, medicalImagisticSubtype, files, archive, uploadLink, uploadLinkInfo } = entry;
  return {
    medicalImagisticType: medicalImagisticType?.name,
    medicalImagisticSubtype: medicalImagisticSubtype?.flatMap(({ name }) => name ?? []),
    interpretationType: medicalImagisticType?.interpretation.name,
    ...{ files, archive, uploadLink, uploadLinkInfo },
    price: priceOf(medicalImagisticType, medicalImagisticSubtype?.length),
  };
};
