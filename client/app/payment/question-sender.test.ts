/*
 * Checks `matchesOrder` with a table of stored questions, all compared with an order for doctor
 * D1. No parent is passed, so the doctor is compared and not the conversation.
 */
import type { Question } from '@model/records/question';
import type { QuestionForm } from '@model/records/question-form';
import { matchesOrder } from './question-sender';

/**
 * The uuid doubles as the file name, which keeps the rows short.
 */
const named = (...uuids: string[]) => uuids.map((uuid) => ({ uuid, name: uuid }));
const reports = (...uuids: string[]) => ({ medicalTests: [{ files: named(...uuids) }] });
const archives = (...uuids: string[]) => ({ medicalImagistics: [{ archive: named(...uuids) }] });

const order = (uploadMode: 'upload' | 'link'): Partial<QuestionForm> => ({
  gender: 'female',
  medicalTestsInterpretation: true,
  medicalTests: [{ medicalTestType: null, medicalTestSubtype: null, files: named('blood', 'urine.pdf') }],
  medicalImagisticsInterpretation: true,
  medicalImagistics: [
    {
      medicalImagisticType: null,
      medicalImagisticSubtype: null,
      uploadMode,
      archive: named('ct'),
      uploadLink: '',
      uploadLinkInfo: '',
      files: [],
    },
  ],
});

// A row holds the expected result, the end of the test's title, the fields of the stored question,
// and the upload mode of the order, which is `upload` if left out.
it.each<[boolean, string, Partial<Question>, ('upload' | 'link')?]>([
  [true, 'has the same files in another order', { ...archives('ct'), ...reports('urine.pdf', 'blood') }],
  [true, 'was loaded without its reports and archives', { files: [] }],
  [true, 'has a link instead of the archive', { ...reports('blood', 'urine.pdf'), ...archives() }, 'link'],
  [false, 'is about a patient of another gender', { patientDetails: { gender: 'male' } }],
  [false, 'has another archive', { ...reports('blood', 'urine.pdf'), ...archives('mri') }],
  [false, 'lacks a report', { ...reports('blood'), ...archives('ct') }],
])(
  '`matchesOrder` returns %s if a question with the same text %s',
  (isSame, _case, stored, mode = 'upload') => {
    const patientDetails = { gender: 'female' as const };
    // Created at 1 ms, just after the start time of 0 used below. `stored` is spread last, so that
    // a row can replace the default patient details.
    const question = { _id: 'Q1', chosenDoctor: 'D1', createdAt: new Date(1), patientDetails, ...stored };
    expect(matchesOrder(order(mode), { doctorId: 'D1' }, 0)(question)).toBe(isSame);
  },
);
