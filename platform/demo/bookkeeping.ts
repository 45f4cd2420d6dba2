/*
 * Builds the demo's invoices, discount codes and scheduled events, largely from its questions, so
 * that these records agree with each other. The three functions do not depend on one another and
 * leave their arguments unchanged. Invoice and event ids are hashes of the position in the
 * finished list, so another order gives a record another id. Dates are taken from the questions or
 * are relative to the moment for which the caller's `Times` was made.
 */
import type { DiscountCode } from '../../model/records/discount-code';
import type { Invoice } from '../../model/records/invoice';
import type { Question } from '../../model/records/question';
import type { ScheduledEvent } from '../../model/records/scheduled-event';
import type { User } from '../../model/records/user';
import { paymentIsRefunded, paymentIsSuccessful } from '../../model/rules/payments';
import { DiscountType, ValueType } from '../../model/tables/codes';
import { DAY, HOUR } from '../../model/tables/durations';
import { VAT } from '../../model/tables/prices';
import { QuestionType } from '../../model/tables/question-kinds';
import {
  CONVERSATION_EXPIRY_NOTIFICATION_DELAY,
  ScheduledEventType,
} from '../../model/tables/scheduled-events';
import { cardiologist, demoId, Times } from './demo-values';
import { admin, ion, maria, otherPatients } from './people';

/**
 * Gives a paid question one entry and a refunded one two; questions with a price of zero get none.
 * The owner of each sold question must be among `patients`.
 */
export function demoInvoices(questions: Question[], patients: User[]): Invoice[] {
  const sold = questions
    .filter((question) => paymentIsSuccessful(question) || paymentIsRefunded(question))
    .filter(({ type }) => type!.price! > 0)
    .flatMap((question): Omit<Invoice, '_id' | 'number'>[] => {
      const { firstName, lastName } = patients.find(({ _id }) => _id === question.owner)!.patientProfile!;
      const invoice = {
        createdAt: question.createdAt!,
        transaction: demoId(`payment ${question._id}`).toUpperCase(),
        question: question._id,
        base: question.baseId!,
        index: question.index!,
        owner: question.owner!,
        fullName: `${firstName} ${lastName}`,
        city: question.patientDetails?.city,
        type: question.type!.name!,
        price: question.type!.price!,
        vat: VAT,
      };
      // A refund copies the invoice, including its transaction, and negates the price: 150 and
      // -150 add up to 0. It takes the date of the question's `updatedAt`.
      const refund = { ...invoice, createdAt: question.updatedAt!, price: -invoice.price };
      return paymentIsRefunded(question) ? [invoice, refund] : [invoice];
    })
    .sort((a, b) => a.createdAt!.getTime() - b.createdAt!.getTime());
  // Numbering comes after the sort, so numbers rise with the date: the oldest entry gets 10001,
  // the next one 10002.
  return sold.map((invoice, index) => ({
    ...invoice,
    _id: demoId(`invoice ${index}`),
    number: 10_001 + index,
  }));
}

export function demoCodes(questions: Question[], { daysAgo }: Times): DiscountCode[] {
  // The given fields are spread last and replace the defaults, as `VARA15` does with `active` and
  // `createdAt`.
  const code = (text: string, fields: Partial<DiscountCode>): DiscountCode => ({
    _id: demoId(`code ${text}`),
    code: text,
    ownerId: admin,
    ownerName: 'Irina Lazăr',
    createdAt: daysAgo(60),
    active: true,
    valueType: ValueType.PERCENTAGE,
    targetQuestionType: null,
    usageLimitGlobal: null,
    usageLimitPerUser: 1,
    usages: [],
    ...fields,
  });
  const useIn = ({ _id, owner, createdAt }: Question) => ({
    userId: owner,
    questionId: _id,
    usedAt: createdAt,
  });
  // Takes each user's first question in the list. A user without a question makes `useIn` fail on
  // undefined, so the users named below must own one.
  const usedBy = (...userIds: string[]) =>
    userIds.map((userId) => useIn(questions.find(({ owner }) => owner === userId)!));
  const marias = { ownerId: maria, ownerName: 'Maria Popa' };

  // The two slices of `otherPatients` do not overlap: the first to fourth patients use `MARIA20`,
  // the fifth to seventh `DRANA20`. `SANATATE20` instead records a use for each question that has
  // discount properties.
  return [
    code('MARIA10', {
      ...marias,
      discountType: DiscountType.USER,
      valueType: ValueType.FLAT,
      value: 10,
      usages: usedBy(ion),
    }),
    code('MARIA20', {
      ...marias,
      discountType: DiscountType.AMBASSADOR,
      value: 20,
      usages: usedBy(...otherPatients.slice(0, 4)),
    }),
    code('MULTUMIM50', {
      ...marias,
      discountType: DiscountType.REWARD,
      value: 50,
      usageLimitGlobal: 1,
    }),
    code('DRANA20', {
      ownerId: cardiologist,
      ownerName: 'Ana Pădureanu',
      discountType: DiscountType.DOCTOR,
      value: 20,
      targetQuestionType: QuestionType.BASE,
      usages: usedBy(...otherPatients.slice(4, 7)),
    }),
    code('SANATATE20', {
      discountType: DiscountType.MARKETING,
      value: 20,
      usages: questions.filter(({ discountProperties }) => discountProperties).map(useIn),
    }),
    code('VARA15', {
      discountType: DiscountType.MARKETING,
      value: 15,
      active: false,
      createdAt: daysAgo(190),
    }),
    code('GRATUIT', {
      discountType: DiscountType.ADMIN,
      value: 100,
      usageLimitGlobal: 1,
      targetQuestionType: QuestionType.BASE,
    }),
  ];
}

export function demoEvents(questions: Question[], { inDays, daysAgo }: Times): ScheduledEvent[] {
  // An empty list of answers counts as unanswered and gets no reminder. The delay constant is in
  // days, hence the factor `DAY`.
  const reminders = questions
    .filter(({ answers, childId, type }) => answers?.length && !childId && !type?.isForVirtualPractice)
    .map(({ _id, owner, updatedAt }) => ({
      properties: { type: ScheduledEventType.CONVERSATION_EXPIRY_NOTIFICATION, questionId: _id },
      createdBy: owner,
      initializedAt: updatedAt,
      executionDate: new Date(updatedAt!.getTime() + CONVERSATION_EXPIRY_NOTIFICATION_DELAY * DAY),
    }));
  // Due one hour before the meeting starts, so a question marked as a video meeting must have its
  // interval set.
  const meetings = questions
    .filter(({ isVideoMeeting }) => isVideoMeeting)
    .map(({ _id, owner, createdAt, videoMeetingDetails }) => ({
      properties: { type: ScheduledEventType.VIDEO_MEETING_NOTIFICATIONS, questionId: _id },
      createdBy: owner,
      initializedAt: createdAt,
      executionDate: new Date(videoMeetingDetails!.interval!.startingTime.getTime() - HOUR),
    }));
  const assignments = questions
    .filter(({ chosenDoctor }) => chosenDoctor === 'dynamic')
    .map(({ _id, owner, createdAt }) => ({
      properties: { type: ScheduledEventType.DYNAMIC_DOCTORS_GROUPS_ASSIGNMENT, questionId: _id },
      createdBy: owner,
      initializedAt: createdAt,
      executionDate: new Date(createdAt!.getTime() + HOUR),
    }));
  const document = {
    properties: {
      type: ScheduledEventType.DOCUMENT_EXPIRY_NOTIFICATION,
      doctorId: cardiologist,
      document: 'permit',
    },
    createdBy: admin,
    initializedAt: daysAgo(200),
    executionDate: inDays(8),
  };
  // `daysAgo(0)` is the present moment. A meeting that starts in 30 minutes was due 30 minutes ago
  // and counts as executed; the document notice, due in 8 days, does not. An event inserted in the
  // middle shifts the ids of those after it.
  return [...reminders, ...meetings, ...assignments, document].map((event, index) => ({
    _id: demoId(`event ${index}`),
    ...event,
    executed: event.executionDate <= daysAgo(0),
  }));
}
