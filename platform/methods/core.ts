/*
 * Handles the platform's general calls: connection state, a user's environment and language,
 * search history, feature flags, and a few administrator and logging calls. Each method receives
 * the call's context first and the client's arguments after it, and writes through the context's
 * tables. Methods that change a user's record check the caller before they write. Publications
 * return records grouped by table name, and those for single flags are generated from a table.
 */
import type { CoreMethods, CorePublications } from '../../model/contract/core';
import { getNewSearchHistory } from '../../model/rules/search';
import { flagPublications } from '../../model/tables/feature-flags';
import { searchType } from '../../model/tables/limits';
import { userEnvironment, visitSource } from '../accounts/user-env';
import { isFlagOn } from '../data/flags';
import {
  RequestContext,
  Handlers,
  PublicationHandlers,
  Published,
  requireOwnOrAdmin,
  requireRole,
  requireUser,
} from '../ddp/handlers';
import { latestOfThread } from '../questions/thread';
import { date, list, number, oneLine, oneOf, optional, record, Shape, text } from '../ddp/shapes';

const flagByLabel = ({ flags }: RequestContext, label: string) => flags.find((flag) => flag.label === label);

/** Accepts a date or its text: a visitor's searches come from local storage, where dates are texts. */
const moment: Shape<Date> = (value) => date(typeof value === 'string' ? new Date(value) : value);
const searches = list(
  record({
    type: oneOf(Object.values(searchType)),
    categoryName: optional(text()),
    doctorId: optional(text()),
    count: optional(number()),
    lastUsed: optional(moment),
  }),
);

export const coreMethods = {
  updateConnection({ connections, connectionId, userId }) {
    // Without a user id nothing is written, so an anonymous connection isn't marked online.
    if (userId) connections.update(connectionId, { userId, online: true });
  },
  clearConnection({ connections, connectionId }, userId) {
    // The connection is cleared only while it still belongs to this user, so a late call for a
    // former user can't sign out the current one.
    if (!userId || connections.get(connectionId)?.userId !== userId) return;
    connections.update(connectionId, { userId: undefined, online: undefined });
  },
  isUserAuthenticated(_call, _userId, _userEnv) {},
  updateUserEnv(call, userId, userEnv) {
    requireOwnOrAdmin(call, userId);
    call.users.update(userId, { userEnv: userEnvironment(userEnv), language: call.language });
  },
  saveUserSource(call, source) {
    call.users.update(requireUser(call)._id, { userSource: visitSource(source) });
  },
  saveSearchHistoryFromLocalStorage(call, history) {
    const user = requireUser(call);
    // Merge the oldest search first, so that the visitor's latest search ends up on top.
    const searchHistory = searches(history)
      .reverse()
      .reduce((merged, entry) => getNewSearchHistory(entry, merged, call.now()), user.searchHistory ?? []);
    call.users.update(user._id, { searchHistory });
  },
  fetchFlagState: isFlagOn,
  latestQuestionId: (call, questionId) => latestOfThread(call, questionId)?._id,
  // An unknown id gives false, while a doctor who has no profile or isn't verified gives true.
  checkIfDoctorIsDeactivated({ users }, doctorId) {
    const doctor = users.get(doctorId);
    return !!doctor && !doctor.doctorProfile?.verified;
  },
  removeImageByAdmin(call, questionId, fileId) {
    requireRole(call, 'admin');
    // A file goes only if it has both this id and the admin mark. A question without files keeps
    // none.
    call.questions.update(questionId, ({ files }) => ({
      files: files?.filter(({ uuid, admin }) => !(admin && uuid === fileId)),
    }));
  },
  logSlackMessage: (_call, message, channel) => console.log(oneLine(`[${channel}] ${text()(message)}`)),
  logEvent(_call, _category, _action) {},
  logToMeta(_call, _event, _visitor, _fbc, _fbp) {},
} satisfies Handlers<CoreMethods>;

/**
 * The label is looked up at each subscription, so a changed flag record is found without a
 * restart.
 */
const flagHandlers = Object.fromEntries(
  Object.entries(flagPublications).map(([name, { label }]) => [
    name,
    (call: RequestContext): Published => ({ flags: flagByLabel(call, label) }),
  ]),
) as PublicationHandlers<Pick<CorePublications, keyof typeof flagPublications>>;

export const corePublications = {
  ...flagHandlers,
  // These entries come after the spread, so they would replace a generated handler of the same
  // name.
  featureFlags: ({ flags }) => ({ flags: flags.find() }),
  user: ({ users }, userId) => ({ users: users.find(({ _id }) => _id === userId) }),
} satisfies PublicationHandlers<CorePublications>;
