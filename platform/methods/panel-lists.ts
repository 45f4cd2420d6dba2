import type { PanelListMethods, PanelListPublications } from '../../model/contract/panel-lists';
import { PlatformError } from '../../model/ddp/messages';
import type { User } from '../../model/records/user';
import {
  invoicesOfPeriod,
  listedCodes,
  listedEvents,
  listedUsers,
  panelQuestions,
} from '../../model/rules/panel-lists';
import { takesQuestions } from '../../model/rules/question-doctors';
import { inOrder, newestFirst } from '../../model/rules/list-order';
import { pageOf } from '../data/select';
import { Call, forAdministrators, Handlers, PublicationHandlers } from '../ddp/handlers';
import { assignableDoctor, listedDoctor } from '../doctors/outlines';
import { runEvent } from '../scheduled-events/events';

const isOnlineDoctor = ({ doctorProfile }: User) => takesQuestions(doctorProfile);
const onlineDoctors =
  (part: (doctor: User) => User) =>
  ({ users }: Call) => ({ users: { records: users.find(isOnlineDoctor), part } });

export const panelListMethods = forAdministrators({
  usersCount: ({ users }, role, search, activated, patientType) =>
    users.find(listedUsers({ role, activated, patientType, search })).length,
  controlPanelQuestionsCount: ({ questions }, assigned, answered, type, search) =>
    questions.find(panelQuestions({ assigned, answered, type, search })).length,
  executeEvent(call, eventId) {
    const event = call.scheduledEvents.get(eventId);
    if (!event) throw new PlatformError(404, 'Evenimentul nu mai există');
    if (event.executed) throw new PlatformError(409, 'Evenimentul a fost deja executat');
    runEvent(call, event);
  },
  deleteScheduledEvent: ({ scheduledEvents }, eventId) => scheduledEvents.remove(eventId),
  scheduledEventsCount: ({ scheduledEvents }, type, search, executed) =>
    scheduledEvents.find(listedEvents({ type, executed, search })).length,
} satisfies Handlers<PanelListMethods>);

export const panelListPublications = forAdministrators({
  users: ({ users }, role, activated, patientType, search, skip, limit) => ({
    users: users.find(listedUsers({ role, activated, patientType, search })).slice(skip, skip + limit),
  }),
  doctorsPanel: ({ users }, doctorIds) => ({ users: users.find(({ _id }) => doctorIds.includes(_id)) }),
  assignDoctors: onlineDoctors(assignableDoctor),
  onlineDoctors: onlineDoctors(listedDoctor),
  'control-panel-questions'({ questions }, assigned, answered, type, search, skip, limit) {
    const found = questions.find(panelQuestions({ assigned, answered, type, search }));
    return { questions: inOrder(found, newestFirst).slice(skip, skip + limit) };
  },
  codes({ codes }, type, activated, used, search, skip, limit) {
    const found = codes.find(listedCodes({ type, activated, used, search }));
    return { codes: inOrder(found, newestFirst).slice(skip, skip + limit) };
  },
  codeById: ({ codes }, codeId) => ({ codes: codes.find(({ _id }) => _id === codeId) }),
  invoices({ invoices }, pageOrPeriod) {
    if (typeof pageOrPeriod === 'number') {
      return { invoices: pageOf(inOrder(invoices.find(), newestFirst), pageOrPeriod) };
    }
    return { invoices: invoices.find(invoicesOfPeriod(pageOrPeriod)) };
  },
  'scheduled-events'({ scheduledEvents }, type, executed, search, skip, limit) {
    const found = scheduledEvents.find(listedEvents({ type, executed, search }));
    return { scheduledEvents: found.slice(skip, skip + limit) };
  },
  scheduledEventsByQuestionId: ({ scheduledEvents }, type, questionId) => ({
    scheduledEvents: scheduledEvents.find(
      ({ properties }) => properties?.type === type && properties.questionId === questionId,
    ),
  }),
} satisfies PublicationHandlers<PanelListPublications>);
