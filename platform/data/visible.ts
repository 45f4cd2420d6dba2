/*
 * Reduces each record to what one caller may read, or withholds it. Administrators receive records
 * whole, except that questions pass through their view for everyone. Other callers go through the
 * view of the table, which works out their relation to the record and lets `partFor` cut it down.
 * A view that yields nothing hides the whole record.
 */
import type { Fields } from '../../model/ddp/messages';
import type { Question } from '../../model/records/question';
import { isDoctorOf } from '../../model/rules/question-doctors';
import { feeToPay, ownFee } from '../doctors/fees';
import { isAdmin, Reader } from '../ddp/handlers';
import { asDoctorsKnow } from '../questions/thread';
import type { Tables } from './data';
import { chat, code, flag, invoice, medicalTest, newsItem, settings } from './readers/further-records';
import { question } from './readers/question';
import { partFor } from './readers/readers';
import { user } from './readers/user';

// This file removes the fields that a caller may not read. The files in `readers/` list who may read a field, for
// example `owner`, `parties` or `staff` (administrators only).

type RecordOf<Name extends keyof Tables> = ReturnType<Tables[Name]['find']>[number];

type Views = { [Name in keyof Tables]?: (call: Reader, record: RecordOf<Name>) => object | undefined };

/**
 * A doctor of a later question in a thread may also read the earlier ones: the doctor of index 2
 * sees 0 and 1, but not 3. A missing index counts as 0.
 */
const isDoctorOfThread = ({ questions }: Reader, { baseId, index = 0 }: Question, userId: string) =>
  !!baseId &&
  !!questions.findOne(
    (later) => later.baseId === baseId && (later.index ?? 0) > index && isDoctorOf(later, userId),
  );

/**
 * Returns the same object if the fee is unchanged, and otherwise a copy, so the stored record is
 * never altered.
 */
const withFee = (question: Question, doctorFee: number): Question =>
  doctorFee === (question.type?.doctorFee ?? 0)
    ? question
    : { ...question, type: { ...question.type, doctorFee } };

export function visibleQuestion(call: Reader, record: Question): Question | undefined {
  const { userId } = call;
  if (isAdmin(call)) return withFee(record, feeToPay(call, record));
  if (!userId) return undefined;
  // Tested before the doctor's case, so an owner gets the owner's part even if both apply.
  if (record.owner === userId) return partFor('owner', record, question);
  if (isDoctorOf(record, userId) || isDoctorOfThread(call, record, userId)) {
    return partFor('doctor', asDoctorsKnow(call, withFee(record, ownFee(call, record, userId))), question);
  }
  return undefined;
}

const views: Views = {
  users(call, record) {
    if (record._id === call.userId) return partFor('owner', record, user);
    // People without a doctor profile are hidden from everyone else.
    return record.doctorProfile && partFor('others', record, user);
  },
  questions: (call, record) =>
    visibleQuestion(call, record) ?? (call.userId ? partFor('others', record, question) : undefined),
  chats: ({ userId }, record) =>
    userId && record.ownerId === userId ? partFor('owner', record, chat) : undefined,
  codes: (_call, record) => partFor('others', record, code),
  news: ({ user }, record) =>
    record.isPublic && user?.roles?.[0] === 'doctor' ? partFor('doctor', record, newsItem) : undefined,
  flags: (_call, record) => partFor('others', record, flag),
  invoices: ({ userId }, record) =>
    userId && record.owner === userId ? partFor('owner', record, invoice) : undefined,
  medicalTests: ({ user }, record) =>
    partFor(user?.roles?.[0] === 'doctor' ? 'doctor' : 'others', record, medicalTest),
  settings: (_call, record) => partFor('others', record, settings[record.name]),
};

/**
 * A table without a view stays hidden from everyone but administrators.
 */
export const visiblePart = (call: Reader, table: keyof Tables, record: object): Fields | undefined =>
  isAdmin(call) && table !== 'questions'
    ? (record as Fields)
    : (views[table] as ((call: Reader, record: object) => Fields | undefined) | undefined)?.(call, record);
