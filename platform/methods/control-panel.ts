import { cpus, loadavg } from 'node:os';
import type { ControlPanelMethods, ControlPanelPublications } from '../../model/contract/control-panel';
import type { Chat } from '../../model/records/chat';
import type { User, UserRole } from '../../model/records/user';
import { holds } from '../../model/rules/word-search';
import { FlagTypes } from '../../model/tables/feature-flags';
import { DEFAULT_PAGE_SIZE, settings } from '../../model/tables/limits';
import { newestFirst } from '../data/select';
import { settingsNamed } from '../data/settings';
import { Call, Handlers, isAdmin, PublicationHandlers, requireRole } from '../ddp/handlers';
import { isOnline } from './doctor-profile';

/** The same handlers, refused to anybody else. */
const forAdministrators = <Group extends object>(handlers: Group): Group =>
  Object.fromEntries(
    Object.entries(handlers).map(([name, handle]) => [
      name,
      (call: Call, ...args: unknown[]) => {
        requireRole(call, 'admin');
        return (handle as (call: Call, ...args: unknown[]) => unknown)(call, ...args);
      },
    ]),
  ) as Group;

const numberOf = (call: Call, role: UserRole) => call.users.find(({ roles }) => roles?.includes(role)).length;

export const controlPanelMethods = forAdministrators<Handlers<ControlPanelMethods>>({
  getDynamicDoctorsGroups: (call) => settingsNamed(call, settings.DYNAMIC_DOCTORS_GROUPS),
  getPatientCount: (call) => numberOf(call, 'patient'),
  getDoctorCount: (call) => numberOf(call, 'doctor'),
  getQuestionCount: ({ questions }) => questions.find().length,
  getActiveConnectionsCount: ({ connections }) => connections.find(({ online }) => online).length,
  getCpuLoad: () => Math.min(100, Math.round((loadavg()[0]! / cpus().length) * 100)),
  getMemoryLoad: () => Math.round(process.memoryUsage.rss() / 2 ** 20),
  toggleFlagState({ flags }, flagId, active) {
    flags.update(flagId, { active: !!active });
  },
  updateVideoFlagSettingForCategory({ flags }, category, isSupported) {
    const { _id, categories = [] } = flags.findOne(({ label }) => label === FlagTypes.VIDEO_FILES.label)!;
    const others = categories.filter((other) => other !== category);
    flags.update(_id, { categories: isSupported ? [...others, category] : others });
  },
});

type Lists = PublicationHandlers<Omit<ControlPanelPublications, 'doctors-news'>>;

/** A filter's value as the address of a panel holds it; any other value lets everything through. */
const passes = (value: unknown, filter: unknown): boolean =>
  (filter !== 'true' && filter !== 'false') || String(!!value) === filter;

const pageOf = <T>(records: T[], page: number): T[] =>
  records.slice((page - 1) * DEFAULT_PAGE_SIZE, page * DEFAULT_PAGE_SIZE);

/** Whether the search names one of these records. */
const isIdIn = (search: string | null | undefined, ...ids: (string | undefined)[]): boolean =>
  ids.includes(search?.trim());

/** By the id, the address and the names. */
function isSearchedUser({ _id, emails, ...profiles }: User, search: string): boolean {
  const { patientProfile, doctorProfile, adminProfile } = profiles;
  const { firstName, lastName } = patientProfile ?? doctorProfile ?? adminProfile ?? {};
  return isIdIn(search, _id) || holds([emails?.[0]?.address, firstName, lastName], search);
}

const dayInBucharest = (date: Date) => date.toLocaleDateString('sv-SE', { timeZone: 'Europe/Bucharest' });

const onlineDoctors = ({ users }: Call) => ({ users: users.find(isOnlineDoctor) });
const isOnlineDoctor = ({ doctorProfile }: User) => isOnline(doctorProfile);

const lists: Lists = {
  users({ users }, role, activated, patientType, search, skip, limit) {
    const found = users.find(
      (user) =>
        user.roles?.includes(role) &&
        (role !== 'doctor' || !!user.doctorProfile?.verified === (activated === 'true')) &&
        (role !== 'patient' || patientType !== 'ambassadors' || user.patientProfile?.isAmbassador) &&
        isSearchedUser(user, search),
    );
    return { users: found.slice(skip, skip + limit) };
  },
  doctorsPanel: ({ users }, doctorIds) => ({ users: users.find(({ _id }) => doctorIds.includes(_id)) }),
  assignDoctors: onlineDoctors,
  onlineDoctors,
  'control-panel-questions'({ questions }, assigned, answered, type, search, skip, limit) {
    const found = questions.find(
      (question) =>
        passes(question.assignedDoctors?.length, assigned) &&
        passes(question.answers?.length, answered) &&
        (type !== 'paid' || question.type?.price) &&
        (type !== 'free' || !question.type?.price) &&
        (isIdIn(search, question._id, question.owner) ||
          holds([question.title, question.description], search)),
    );
    return { questions: found.sort(newestFirst).slice(skip, skip + limit) };
  },
  codes({ codes }, type, activated, used, search, skip, limit) {
    const found = codes.find(
      ({ discountType, active, usages, code, ownerName }) =>
        discountType === type &&
        passes(active, activated) &&
        (used !== 'used' || usages?.length) &&
        (used !== 'unused' || !usages?.length) &&
        holds([code, ownerName], search),
    );
    return { codes: found.sort(newestFirst).slice(skip, skip + limit) };
  },
  codeById: ({ codes }, codeId) => ({ codes: codes.find(({ _id }) => _id === codeId) }),
  invoices({ invoices }, pageOrPeriod) {
    if (typeof pageOrPeriod === 'number') {
      return { invoices: pageOf(invoices.find().sort(newestFirst), pageOrPeriod) };
    }
    const { start, end } = pageOrPeriod;
    const isWithin = (day: string) => (!start || day >= start) && (!end || day <= end);
    return { invoices: invoices.find(({ createdAt }) => createdAt && isWithin(dayInBucharest(createdAt))) };
  },
  'scheduled-events'({ scheduledEvents, now }, type, executed, search, skip, limit) {
    const found = scheduledEvents.find(
      ({ _id, properties, createdBy, executionDate }) =>
        properties?.type === type &&
        passes(executionDate && executionDate <= now(), executed) &&
        holds([_id, createdBy, ...Object.values(properties).map(String)], search),
    );
    return { scheduledEvents: found.slice(skip, skip + limit) };
  },
  scheduledEventsByQuestionId: ({ scheduledEvents }, type, questionId) => ({
    scheduledEvents: scheduledEvents.find(
      ({ properties }) => properties?.type === type && properties.questionId === questionId,
    ),
  }),
  chat: ({ chats }, chatId) => ({ chats: chats.find(({ _id }) => _id === chatId) }),
  chats({ chats }, search, limit, ownerType, closed) {
    const found = chats.find(
      (chat) =>
        chat.ownerType === ownerType &&
        !!chat.closed === closed &&
        (isIdIn(search, chat.ownerId) || holds([chat.ownerName, chat.ownerEmail], search)),
    );
    found.sort((a, b) => Number(!!a.read) - Number(!!b.read) || newestFirst(b, a));
    return { chats: found.slice(0, limit) };
  },
  currentUsersChats({ chats }, userIds) {
    const shown = new Map<string, Chat>();
    // The open ones last, so that each takes its owner's place.
    const openness = ({ ownerClosed }: Chat) => (ownerClosed ? 0 : 1);
    for (const chat of chats.find().sort((a, b) => openness(a) - openness(b) || newestFirst(b, a))) {
      if (chat.ownerId && userIds.includes(chat.ownerId)) shown.set(chat.ownerId, chat);
    }
    return { chats: [...shown.values()] };
  },
  connections: ({ connections }, userIds) => ({
    connections: connections.find(({ userId }) => userId && userIds.includes(userId)),
  }),
};

export const controlPanelPublications: PublicationHandlers<ControlPanelPublications> = {
  ...forAdministrators(lists),
  'doctors-news'(call, page) {
    const items = call.news.find(({ isPublic }) => isPublic || isAdmin(call));
    return { news: pageOf(items.sort(newestFirst), page) };
  },
};
