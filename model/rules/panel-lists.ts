/*
 * Builds the rules that decide which users, questions, discount codes, events, chats and invoices
 * are listed. Each builder takes the chosen filters and returns a function that judges one record,
 * so it can be passed to an array's `filter`. A record must meet all the conditions, while a
 * search succeeds as soon as one of the compared fields matches. Where a record holds only a
 * user's id, the caller supplies `nameOf` to make the name searchable.
 */
import type { Chat } from '../records/chat';
import type { DiscountCode } from '../records/discount-code';
import type { Invoice } from '../records/invoice';
import type { Question } from '../records/question';
import type { ScheduledEvent } from '../records/scheduled-event';
import type { User, UserRole } from '../records/user';
import { getAnonymousId, referenceOf } from './anonymous-id';
import { withoutDiacritics } from './diacritics';
import { isDoctorOf } from './question-doctors';
import { homeDayKey } from './time-zones';
import { matchesSearch } from './word-search';

type Filter = string | null | undefined;
type Rule<T> = (record: T) => boolean;

/**
 * Filters arrive as text. Only "true" and "false" restrict the list, and anything else lets each
 * record pass. For example, a length of 0 becomes "false" and passes the filter "false".
 */
const passes = (value: unknown, filter: Filter): boolean =>
  (filter !== 'true' && filter !== 'false') || String(!!value) === filter;

const plain = (text: string) => withoutDiacritics(text).toLowerCase();

/**
 * The search text is normalised once, and each compared text on every call. An empty search finds
 * any text, but undefined is never found.
 */
function finder(searched: string): (text: string | undefined) => boolean {
  const typed = plain(searched);
  return (text) => text !== undefined && plain(text).includes(typed);
}

export interface UsersFilter {
  role: UserRole;
  /** "true" selects doctors with activated profiles, and any other value selects the other doctors. */
  activated?: Filter;
  /** "ambassadors" selects only ambassadors, and any other value selects all patients. */
  patientType?: Filter;
  search: string;
}

/**
 * The role must be among the user's roles, and it also selects the profile whose name is searched,
 * since one user may have several roles.
 */
export function listedUsers({ role, activated, patientType, search }: UsersFilter): Rule<User> {
  const isAddress = finder(search.trim());
  return ({ _id, roles, emails, patientProfile, doctorProfile, adminProfile }) => {
    if (!roles?.includes(role)) return false;
    // Without the filter "true", this keeps only doctors who aren't verified. A missing profile
    // counts as not verified.
    if (role === 'doctor' && !!doctorProfile?.verified !== (activated === 'true')) return false;
    if (role === 'patient' && patientType === 'ambassadors' && !patientProfile?.isAmbassador) return false;
    const { firstName, lastName } =
      { patient: patientProfile, doctor: doctorProfile, admin: adminProfile }[role] ?? {};
    const prefix = role === 'doctor' ? doctorProfile?.prefix : undefined;
    // Ids must match in full, while part of the first e-mail address is enough.
    return (
      !search ||
      _id === search.trim() ||
      isAddress(emails?.[0]?.address) ||
      matchesSearch([prefix, firstName, lastName], search)
    );
  };
}

export interface PanelQuestionsFilter {
  assigned?: Filter;
  answered?: Filter;
  /** "paid" or "free". Any other value selects all questions. */
  type?: Filter;
  search?: Filter;
}

export function panelQuestions({ assigned, answered, type, search }: PanelQuestionsFilter): Rule<Question> {
  const id = search?.trim();
  const isFound = finder(id ?? '');
  // References may be typed with a leading "#" and in small letters: "#ab12" is compared as
  // "AB12". The ids of records are compared as typed, because they keep their case.
  const reference = id?.replace(/^#/, '').toUpperCase();
  return (question) =>
    passes(question.assignedDoctors?.length, assigned) &&
    passes(question.answers?.length, answered) &&
    (type !== 'paid' || !!question.type?.price) &&
    (type !== 'free' || !question.type?.price) &&
    (!id ||
      question._id === id ||
      question.owner === id ||
      isDoctorOf(question, id) ||
      referenceOf(question) === reference ||
      getAnonymousId(question.baseId) === reference ||
      isFound(question.title) ||
      isFound(question.description));
}

type NameOf = (userId: string | undefined) => string;

export interface CodesFilter {
  type: string;
  activated?: Filter;
  /** "used" or "unused". Any other value selects all codes. */
  used?: Filter;
  search: string;
}

/**
 * A code is found by its own text, its owner's name or the name of the user it is meant for.
 * Missing and empty `usages` both count as unused.
 */
export function listedCodes(
  { type, activated, used, search }: CodesFilter,
  nameOf: NameOf,
): Rule<DiscountCode> {
  const isFound = finder(search.trim());
  return ({ discountType, active, usages, code, ownerName, targetUserId }) =>
    discountType === type &&
    passes(active, activated) &&
    (used !== 'used' || !!usages?.length) &&
    (used !== 'unused' || !usages?.length) &&
    (!search.trim() || isFound(code) || isFound(ownerName) || matchesSearch([nameOf(targetUserId)], search));
}

export interface ScheduledEventsFilter {
  type: string;
  executed?: Filter;
  search: string;
}

export function listedEvents(
  { type, executed, search }: ScheduledEventsFilter,
  nameOf: NameOf,
): Rule<ScheduledEvent> {
  const isFound = finder(search.trim());
  // The type is checked first, so `properties` is defined when its values are read. An empty
  // search needs no case of its own, because the type is among the searched texts and contains the
  // empty text.
  return (event) =>
    event.properties?.type === type &&
    passes(!!event.executed, executed) &&
    ([event._id, event.createdBy, ...Object.values(event.properties).map(String)].some(isFound) ||
      matchesSearch([nameOf(event.createdBy)], search));
}

export interface ChatsFilter {
  ownerType?: Filter;
  closed: boolean;
  search?: Filter;
}

export function listedChats({ ownerType, closed, search }: ChatsFilter): Rule<Chat> {
  const searched = search?.trim();
  const isFound = finder(searched ?? '');
  // The owner type must be equal, so a missing filter doesn't select all chats as it does in other
  // lists. A chat without `closed` counts as open.
  return (chat) =>
    chat.ownerType === ownerType &&
    !!chat.closed === closed &&
    (!searched || chat.ownerId === searched || isFound(chat.ownerName) || isFound(chat.ownerEmail));
}

/** `start` and `end` are Romanian days in the format "YYYY-MM-DD". An empty text means no limit. */
export const invoicesOfPeriod =
  ({ start, end }: { start: string; end: string }): Rule<Invoice> =>
  ({ createdAt }) => {
    // Days written as "YYYY-MM-DD" sort as text in the order of time, so plain comparison is
    // enough. Both limits are included: with the end "2024-03-31", an invoice of that day is
    // listed. Invoices without a creation date are left out, even without limits.
    const day = createdAt && homeDayKey(createdAt);
    return !!day && (!start || day >= start) && (!end || day <= end);
  };
