import { PlatformError } from '../../model/ddp/messages';
import type { User, UserRole } from '../../model/records/user';
import type { Backend } from '../backend';
import type { Tables } from '../data/data';
import type { Language } from '../notifications/messages';

export interface Reader extends Backend {
  userId: string | undefined;
  user: User | undefined;
}

export interface RequestContext extends Reader {
  connectionId: string;
  language: Language;
  loginToken: string | undefined;
  /** Signs the connection in. Without `userId`, signs it out. */
  signIn(userId: string | undefined, loginToken?: string): void;
  /** Closes the user's connections except this one: all, or only those that signed in with `loginToken`. */
  disconnectOthers(userId: string, loginToken?: string): void;
}

export type Handlers<Methods> = {
  [Name in keyof Methods]: Methods[Name] extends (...args: infer Args) => infer Result
    ? (call: RequestContext, ...args: Args) => Result | Promise<Result>
    : never;
};

/** Checks that handlers declare every argument. Works only if the handlers are typed with `satisfies`. */
export type TakingAll<Contract, Given> = {
  [Name in keyof Contract & keyof Given]: Contract[Name] extends (...args: infer Args) => unknown
    ? Given[Name] extends (call: never, ...args: infer Taken) => unknown
      ? Required<Args>['length'] extends Taken['length']
        ? Taken['length'] extends Required<Args>['length']
          ? unknown
          : 'has an optional parameter or a default value'
        : 'takes fewer arguments than its contract'
      : never
    : never;
};

export type Handler = (call: RequestContext, ...args: unknown[]) => unknown;

type RecordOf<Name extends keyof Tables> = ReturnType<Tables[Name]['find']>[number];

/** Records of which a subscription sends only some fields, selected by `part`. */
export interface Outlined<T> {
  records: readonly T[];
  part(record: T): Partial<T>;
}

/** The records that a subscription sends, by table. Fields that the caller may not read are removed before sending. */
export type Published = {
  [Name in keyof Tables]?: readonly RecordOf<Name>[] | Outlined<RecordOf<Name>>;
};

/** The type of the handlers for subscriptions. A handler runs again after a change in a table that it has read. */
export type PublicationHandlers<Publications> = {
  [Name in keyof Publications]: Publications[Name] extends (...args: infer Args) => unknown
    ? (call: RequestContext, ...args: Args) => Published
    : never;
};

export const isAdmin = ({ user }: Pick<RequestContext, 'user'>): boolean => user?.roles?.[0] === 'admin';

export const notAllowed = () => new PlatformError(403, 'Acces interzis');

export function requireUser(call: RequestContext): User {
  if (!call.user) throw notAllowed();
  return call.user;
}

export function requireRole(call: RequestContext, role: UserRole): User {
  const user = requireUser(call);
  if (user.roles?.[0] !== role) throw notAllowed();
  return user;
}

/** Returns the user's record. Throws for callers who are neither this user nor an administrator. */
export function requireOwnOrAdmin(call: RequestContext, userId: string): User {
  const caller = requireUser(call);
  const user = isAdmin(call) ? call.users.get(userId) : caller;
  if (user?._id !== userId) throw notAllowed();
  return user;
}

export const forAdministrators = <Group extends object>(handlers: Group): Group =>
  Object.fromEntries(
    Object.entries(handlers as Record<string, Handler>).map(([name, handle]) => {
      const guarded: Handler = (call, ...args) => {
        requireRole(call, 'admin');
        return handle(call, ...args);
      };
      // Keep the handler's `length`, because it limits the number of arguments that are accepted.
      return [name, Object.defineProperty(guarded, 'length', { value: handle.length })];
    }),
  ) as Group;
