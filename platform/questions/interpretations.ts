/*
 * Turns the medical tests and imaging in a submitted form into entries backed by the catalogue,
 * and supplies their fees. interpretationsOf matches each choice with the offer and refuses the
 * whole form if one isn't found. withFees fills in fees for stored questions, and imagingAnew
 * carries imaging over with newly sent files. Entries are matched by Romanian names or ids, so
 * changes to these in the catalogue affect what is found.
 */
import type { BilingualText, MedicalTestSubtype } from '../../model/records/medical-test';
import type { Question, QuestionMedicalImagistic, QuestionMedicalTest } from '../../model/records/question';
import type { SupportedMedicalTest } from '../../model/records/question-form';
import { allTests, interpretationOffer, offeredTests } from '../../model/rules/offered-tests';
import type { PricedForm } from '../../model/rules/price-lines';
import type { Backend } from '../backend';
import { refused } from '../ddp/shapes';
import type { CheckedForm } from './question-form';

type InterpretedForm = Pick<PricedForm, 'medicalTests' | 'medicalImagistics'>;
type Chosen = CheckedForm['medicalTests'][number]['medicalTestType'];

/** Returns the medical tests to interpret. Prices and fees come from the catalogue, because forms can't be trusted. */
export function interpretationsOf(
  { users, medicalTests: catalogue }: Backend,
  doctorId: string,
  form: CheckedForm,
): InterpretedForm {
  const doctor = users.get(doctorId);
  // If the id belongs to no user, the offer is built from allTests instead of one doctor's tests.
  const tests = doctor ? offeredTests(doctor, catalogue.find()) : allTests(doctorId, catalogue.find());
  const offer = interpretationOffer(tests);

  // Compares the Romanian name and the interpretation's id, then returns the catalogue's entry, so
  // a price or fee inside the form has no effect.
  const offered = (chosen: Chosen): SupportedMedicalTest => {
    const found = offer.find(
      ({ name, interpretation }) =>
        name.ro === chosen?.name.ro && interpretation._id === chosen.interpretation._id,
    );
    if (!found) throw refused();
    return found;
  };
  // Searches only the subtypes of the test already found, so a subtype of another test is refused.
  const offeredSubtype = (
    { subtypes }: SupportedMedicalTest,
    chosen: { _id: string } | undefined,
  ): MedicalTestSubtype => {
    const found = subtypes.find(({ _id }) => _id === chosen?._id);
    if (!found) throw refused();
    return found;
  };

  // A section that is switched off gives an empty list, even if the form still contains entries
  // for it.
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
      // The chosen way must contain something. This check also justifies the non-null assertion on
      // uploadLink below.
      if (isUploaded ? !entry.archive.length : !entry.uploadLink) throw refused();
      return {
        ...entry,
        medicalImagisticType: type,
        medicalImagisticSubtype: (entry.medicalImagisticSubtype ?? []).map((subtype) =>
          offeredSubtype(type, subtype),
        ),
        // The patient may have filled in both the upload and the link. Only the chosen way counts.
        archive: isUploaded ? entry.archive : [],
        uploadLink: isUploaded ? '' : entry.uploadLink!,
        uploadLinkInfo: isUploaded ? '' : (entry.uploadLinkInfo ?? ''),
      };
    }),
  };
}

export function withFees(
  { medicalTests: catalogue }: Backend,
  doctorId: string,
  question: Question,
): Question {
  const offer = interpretationOffer(allTests(doctorId, catalogue.find()));
  const feeOf = (
    test: BilingualText | undefined,
    type: QuestionMedicalTest['interpretationType'],
  ): number => {
    // The Romanian value can be an object with a name or the plain name itself.
    const typeName = typeof type?.ro === 'object' ? type.ro.name : type?.ro;
    const found = offer.find(
      ({ name, interpretation }) => name.ro === test?.ro && interpretation.name?.ro === typeName,
    );
    // If the catalogue no longer has this name, the fee is 0.
    return found?.interpretation.fee ?? 0;
  };
  // Each entry is spread after the looked-up fee, so a fee it already has wins. Imaging is paid
  // per subtype: a fee of 40 with two subtypes gives 80. Without a subtype list the factor is 1,
  // and with an empty one it is 0.
  return {
    ...question,
    medicalTests: question.medicalTests?.map((entry) => ({
      fee: feeOf(entry.medicalTestType, entry.interpretationType),
      ...entry,
    })),
    medicalImagistics: question.medicalImagistics?.map((entry) => ({
      fee:
        feeOf(entry.medicalImagisticType, entry.interpretationType) *
        (entry.medicalImagisticSubtype?.length ?? 1),
      ...entry,
    })),
  };
}

export const imagingAnew = (
  { medicalImagistics = [] }: Question,
  sent: CheckedForm['medicalImagistics'],
): QuestionMedicalImagistic[] =>
  medicalImagistics.flatMap(({ medicalImagisticType, medicalImagisticSubtype, interpretationType }, at) => {
    // Sent entries are matched by position, so they must be in the same order as the question's
    // imaging.
    const { uploadMode, archive = [], uploadLink = '', uploadLinkInfo = '' } = sent[at] ?? {};
    const source = uploadMode === 'link' ? { archive: [], uploadLink, uploadLinkInfo } : { archive };
    // Imaging for which no file or link was sent is left out of the result.
    if (!source.archive.length && !source.uploadLink) return [];
    return {
      medicalImagisticType,
      medicalImagisticSubtype,
      interpretationType,
      files: [],
      ...source,
      price: 0,
      fee: 0,
    };
  });
