import { PlatformError } from '../../model/ddp/messages';
import type { User, UserRole } from '../../model/records/user';
import type { Backend } from '../backend';
import type { Tables } from '../data/data';
import type { Language } from '../notifications/messages';

/** Whose view of the platform's records is asked for. */
export interface Reader extends Backend {
  /** The signed-in user, if any. */
  userId: string | undefined;
  user: User | undefined;
}

/** What a method or a publication works with: the platform's records and services, and its caller. */
export interface RequestContext extends Reader {
  connectionId: string;
  /** What its browser prefers to read. */
  language: Language;
  /** What this connection signed in with, if it can do so again. */
  loginToken: string | undefined;
  /** Makes this connection the given user's, or nobody's. */
  signIn(userId: string | undefined, loginToken?: string): void;
  /** Breaks the user's other connections, or those of one login: their clients come back, if their logins still hold. */
  disconnectOthers(userId: string, loginToken?: string): void;
}

/** The methods of one part of the contract, each given the call before its own arguments. */
export type Handlers<Methods> = {
  [Name in keyof Methods]: Methods[Name] extends (...args: infer Args) => infer Result
    ? (call: RequestContext, ...args: Args) => Result | Promise<Result>
    : never;
};

/**
 * Handlers that declare every argument of their contract, unused ones with a leading `_`, and none as optional or with a
 * default value: a session refuses calls with more arguments than `Function.length`. Declare handlers with `satisfies`,
 * so that this type sees their own parameters.
 */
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

/** Records for a list or a number, which needs only a `part` of each. */
export interface Outlined<T> {
  records: readonly T[];
  part(record: T): Partial<T>;
}

/** The records that a publication selects, by table. Of each, the caller gets the part that is theirs to see. */
export type Published = {
  [Name in keyof Tables]?: readonly RecordOf<Name>[] | Outlined<RecordOf<Name>>;
};

/**
 * A publication runs again whenever a table that it has read changes; what it returns is kept in step at the client.
 */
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

/** The record that a `userId` argument names: the caller's own, or anyone's for an administrator. */
export function requireOwnOrAdmin(call: RequestContext, userId: string): User {
  const caller = requireUser(call);
  const user = isAdmin(call) ? call.users.get(userId) : caller;
  if (user?._id !== userId) throw notAllowed();
  return user;
}

/** The same handlers, refused to anybody else. */
export const forAdministrators = <Group extends object>(handlers: Group): Group =>
  Object.fromEntries(
    Object.entries(handlers as Record<string, Handler>).map(([name, handle]) => {
      const guarded: Handler = (call, ...args) => {
        requireRole(call, 'admin');
        return handle(call, ...args);
      };
      // It tells how many arguments the method takes.
      return [name, Object.defineProperty(guarded, 'length', { value: handle.length })];
    }),
  ) as Group;
