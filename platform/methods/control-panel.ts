import { cpus, loadavg } from 'node:os';
import type { ControlPanelMethods, ControlPanelPublications } from '../../model/contract/control-panel';
import type { Chat } from '../../model/records/chat';
import type { UserRole } from '../../model/records/user';
import { holds } from '../../model/rules/word-search';
import { FlagTypes } from '../../model/tables/feature-flags';
import { settings } from '../../model/tables/limits';
import { newestFirst } from '../data/select';
import { settingsNamed } from '../data/settings';
import { Call, forAdministrators, Handlers, PublicationHandlers } from '../ddp/handlers';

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

export const controlPanelPublications = forAdministrators<PublicationHandlers<ControlPanelPublications>>({
  chat: ({ chats }, chatId) => ({ chats: chats.find(({ _id }) => _id === chatId) }),
  chats({ chats }, search, limit, ownerType, closed) {
    const found = chats.find(
      (chat) =>
        chat.ownerType === ownerType &&
        !!chat.closed === closed &&
        (chat.ownerId === search?.trim() || holds([chat.ownerName, chat.ownerEmail], search)),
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
});
