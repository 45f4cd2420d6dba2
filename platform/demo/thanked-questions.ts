/*
 * Turns testimonials on doctors' profiles into full questions, so that a testimonial has a
 * conversation behind it. Testimonials whose question is already among the given ones are skipped;
 * for the rest, texts, patients and ages are picked by position, which gives the same choice on
 * each run. The dates are worked out backwards from the moment of the thanks.
 */
import type { DoctorTestimonial } from '../../model/records/doctor-profile';
import type { Question } from '../../model/records/question';
import type { User } from '../../model/records/user';
import { DAY } from '../../model/tables/durations';
import { MobilpayErrorCode } from '../../model/tables/payment-results';
import { QuestionName } from '../../model/tables/question-kinds';
import { otherPatients } from './people';

/**
 * `as const` keeps each entry a pair of title and description, so that destructuring yields two
 * strings.
 */
const asked = [
  [
    'Rezultate la analize',
    'Am primit rezultatele și nu știu dacă valorile ieșite din limite sunt îngrijorătoare.',
  ],
  ['Tratament și efecte', 'De când iau tratamentul mă simt obosit. Este normal sau ar trebui schimbat?'],
  ['Am nevoie de un consult?', 'Simptomele vin și trec de o lună. Pot aștepta sau merg la medic?'],
] as const;
const ANSWER =
  'Bună ziua! Din ce îmi scrieți, nu este nimic urgent. Urmați pașii de mai jos, iar dacă apare ceva nou, scrieți-mi.';

/**
 * Builds one free, paid-up and answered question around a testimonial. The position decides the
 * details: index 4 gives the second text (4 % 3 = 1), age 34 and gender female.
 */
function thankedQuestion(doctorId: string, testimonial: DoctorTestimonial, index: number): Question {
  // `questionId` and `createdAt` are taken out under new names, so `feedback` holds just the
  // remaining fields. Without a date, the thanks count as given now.
  const { questionId: _id = '', createdAt: thankedAt = new Date(), ...feedback } = testimonial;
  // Counting back from the thanks keeps the order asked, answered, thanked, whatever date the
  // testimonial has.
  const answeredAt = new Date(thankedAt.getTime() - DAY);
  const createdAt = new Date(answeredAt.getTime() - DAY / 8);
  // The remainder is always a valid position in `asked`, hence the `!`.
  const [title, description] = asked[index % asked.length]!;
  return {
    _id,
    baseId: _id,
    index: 0,
    owner: otherPatients[index % otherPatients.length],
    chosenDoctor: doctorId,
    createdAt,
    updatedAt: answeredAt,
    title,
    description,
    patientDetails: { age: 30 + index, gender: index % 2 ? 'male' : 'female' },
    type: { name: QuestionName.FREE, price: 0, doctorFee: 0 },
    transactions: [{ errorCode: MobilpayErrorCode.APPROVED, updatedAt: createdAt }],
    assignedDoctors: [],
    acceptedBy: doctorId,
    answers: [
      {
        doctorId,
        answer: ANSWER,
        createdAt: answeredAt,
        updatedAt: answeredAt,
        files: [],
        seen: true,
        feedback: {
          thumbsUpOrDown: 'up',
          thumbApproved: true,
          approved: true,
          createdAt: thankedAt,
          nickname: feedback.nickname ?? '',
          userFeedbackText: feedback.userFeedbackText,
          visibleToAll: feedback.visibleToAll,
        },
      },
    ],
  };
}

/**
 * The index is counted after filtering and starts at 0 again for each doctor, so the first
 * generated question of every doctor has the same text.
 */
export function thankedQuestions(doctors: User[], questions: Question[]): Question[] {
  const known = new Set(questions.map(({ _id }) => _id));
  return doctors.flatMap(({ _id, doctorProfile }) =>
    (doctorProfile?.feedbacks ?? [])
      .filter(({ questionId }) => !known.has(questionId!))
      .map((testimonial, index) => thankedQuestion(_id, testimonial, index)),
  );
}
