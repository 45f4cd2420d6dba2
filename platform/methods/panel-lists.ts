/*
 * Serves the administration panel with filtered lists of users, questions, codes, invoices and
 * scheduled events, and with totals for some of them. Both groups of handlers are wrapped in
 * forAdministrators, so no handler checks the role itself. A total and its list build their filter
 * with the same rule, which keeps the number in step with the pages. Apart from running or
 * deleting a scheduled event, the handlers here only read.
 */
import type { PanelListMethods, PanelListPublications } from '../../model/contract/panel-lists';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import { fullName } from '../../model/rules/full-name';
import {
  invoicesOfPeriod,
  listedCodes,
  listedEvents,
  listedUsers,
  panelQuestions,
} from '../../model/rules/panel-lists';
import { takesQuestions } from '../../model/rules/question-doctors';
import { sortedBy, newestFirst, nextDueFirst } from '../../model/rules/sort-order';
import { pageOf } from '../data/select';
import { RequestContext, forAdministrators, Handlers, PublicationHandlers } from '../ddp/handlers';
import { assignableDoctor, listedDoctor } from '../doctors/outlines';
import { runEvent } from '../scheduled-events/events';

const isOnlineDoctor = ({ doctorProfile }: User) => takesQuestions(doctorProfile);
/**
 * Takes the shaping function first and the call later, so two publications can share the same
 * selection of doctors and differ only in what they send. The function is handed over beside the
 * records, not applied to them here.
 */
const onlineDoctors =
  (part: (doctor: User) => User) =>
  ({ users }: RequestContext) => ({ users: { records: users.find(isOnlineDoctor), part } });

/**
 * Binds the lookup to one call, so that the filters for codes and events can search by a person's
 * name although they are given only user ids.
 */
export const namesOf =
  ({ users }: RequestContext) =>
  (userId: string | undefined): string =>
    fullName(users.get(userId));

export const panelListMethods = forAdministrators({
  // The arguments come in a different order than in the users publication: search is second here
  // and fourth there. The rule takes them by name, so both still build the same filter.
  usersCount: ({ users }, role, search, activated, patientType) =>
    users.find(listedUsers({ role, activated, patientType, search })).length,
  controlPanelQuestionsCount: ({ questions }, assigned, answered, type, search) =>
    questions.find(panelQuestions({ assigned, answered, type, search })).length,
  executeEvent(call, eventId) {
    const event = call.scheduledEvents.get(eventId);
    if (!event) throw new PlatformError(404, 'Evenimentul nu mai există');
    // An event that is already marked as executed is refused before it runs, so an administrator
    // can't repeat its effects by hand.
    if (event.executed) throw new PlatformError(409, 'Evenimentul a fost deja executat');
    runEvent(call, event);
  },
  deleteScheduledEvent: ({ scheduledEvents }, eventId) => scheduledEvents.remove(eventId),
  scheduledEventsCount: (call, type, search, executed) =>
    call.scheduledEvents.find(listedEvents({ type, executed, search }, namesOf(call))).length,
} satisfies Handlers<PanelListMethods>);

export const panelListPublications = forAdministrators({
  // With skip 20 and limit 10 this sends the items at positions 20 to 29, and a skip past the end
  // sends none. Unlike the other paged lists, users stay in the order in which they are found.
  users: ({ users }, role, activated, patientType, search, skip, limit) => ({
    users: users.find(listedUsers({ role, activated, patientType, search })).slice(skip, skip + limit),
  }),
  doctorsPanel: ({ users }, doctorIds) => ({ users: users.find(({ _id }) => doctorIds.includes(_id)) }),
  assignDoctors: onlineDoctors(assignableDoctor),
  onlineDoctors: onlineDoctors(listedDoctor),
  'control-panel-questions'({ questions }, assigned, answered, type, search, skip, limit) {
    // Filtering and sorting must come before the cut. Otherwise each page would be sorted only
    // within itself, and filtered pages would come out too short.
    const found = questions.find(panelQuestions({ assigned, answered, type, search }));
    return { questions: sortedBy(found, newestFirst).slice(skip, skip + limit) };
  },
  codes(call, type, activated, used, search, skip, limit) {
    const found = call.codes.find(listedCodes({ type, activated, used, search }, namesOf(call)));
    return { codes: sortedBy(found, newestFirst).slice(skip, skip + limit) };
  },
  codeById: ({ codes }, codeId) => ({ codes: codes.find(({ _id }) => _id === codeId) }),
  invoices({ invoices }, pageOrPeriod) {
    // A number asks for one page of all invoices, newest first. Anything else is taken as a
    // period, whose invoices are sent in full and unsorted.
    if (typeof pageOrPeriod === 'number') {
      return { invoices: pageOf(sortedBy(invoices.find(), newestFirst), pageOrPeriod) };
    }
    return { invoices: invoices.find(invoicesOfPeriod(pageOrPeriod)) };
  },
  'scheduled-events'(call, type, executed, search, skip, limit) {
    const found = call.scheduledEvents.find(listedEvents({ type, executed, search }, namesOf(call)));
    return { scheduledEvents: sortedBy(found, nextDueFirst).slice(skip, skip + limit) };
  },
  // Events without properties are skipped, since not every event has to belong to a question.
  scheduledEventsByQuestionId: ({ scheduledEvents }, type, questionId) => ({
    scheduledEvents: scheduledEvents.find(
      ({ properties }) => properties?.type === type && properties.questionId === questionId,
    ),
  }),
} satisfies PublicationHandlers<PanelListPublications>);
