import { computed, DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeSessionStorage, safeLocalStorage } from '@app/data/browser-storage';
import { isEqual } from '@model/ddp/ejson';
import { REGISTER } from './older-drafts';

const otherUserKey = (owner: string): string => `${REGISTER}-${owner}`;
/** True if the key may belong to a draft of an older version, which stored no owner. */
const mayBeUnregistered = (key: string): boolean => /^\w{17}$|-(q|fq|fc|vm)$/.test(key);

interface Register {
  /** The id of the drafts' writer, or an e-mail address for drafts of an older version. */
  owner?: string;
  keys: string[];
}

/** A checkbox changes its form at the `change` event. */
const FIELD_EVENTS = ['input', 'change'];
/** Phones may close a page in the background without a `pagehide` event. */
const LEAVE_EVENTS = ['pagehide', 'visibilitychange'];

const TYPING_PAUSE_MS = 3000;

/**
 * Stores each user's unsent texts in the browser. Remove a sent draft only after the server has accepted its text.
 */
@Injectable({ providedIn: 'root' })
export class Drafts {
  private readonly accounts = inject(Accounts);
  readonly userId = this.accounts.userId;
  private readonly seen = new Map<string, string | null>();

  /** An administrator who impersonates a user gets separate drafts, which are deleted when the tab closes. */
  private get storage(): typeof safeLocalStorage {
    return this.accounts.isImpersonating() ? safeSessionStorage : safeLocalStorage;
  }

  /** Returns undefined if there is no readable draft. Callers must check the fields of the draft. */
  read<T>(key: string): Partial<T> | undefined {
    // `untracked`, because the caller may be a computed signal.
    return untracked(() => {
      const isOwn = this.userId() && this.register().keys.includes(key);
      this.seen.set(key, this.storage.get(key));
      return isOwn ? this.stored<T>(key) : undefined;
    });
  }

  /** Saves the draft for its writer, who may already have signed out. */
  write(key: string, draft: object, writer = this.userId()): void {
    if (!writer) return;
    const { owner, keys } = this.register();
    if (writer !== owner)
      return this.save(otherUserKey(writer), { ...this.stored(otherUserKey(writer)), [key]: draft });
    if (!keys.includes(key)) this.save(REGISTER, { owner, keys: [...keys, key] });
    this.save(key, draft);
  }

  /** Removes drafts, except those that another tab has changed since this tab read or saved them. */
  remove(...drafts: string[]): void {
    if (!this.userId()) return;
    const isAnothers = (key: string) => this.seen.has(key) && this.seen.get(key) !== this.storage.get(key);
    const removed = drafts.filter((key) => !isAnothers(key));
    removed.forEach((key) => this.storage.remove(key));
    const { owner, keys } = this.register();
    this.save(REGISTER, { owner, keys: keys.filter((key) => !removed.includes(key)) });
  }

  private stored<T>(key: string): Partial<T> | undefined {
    try {
      const record = JSON.parse(this.storage.get(key) ?? 'null');
      return record && typeof record === 'object' ? record : undefined;
    } catch {
      return undefined;
    }
  }

  private save(key: string, record: object): void {
    const text = JSON.stringify(record);
    this.seen.set(key, text);
    const isKept = this.storage.set(key, text);
    if (!isKept) console.error('Local storage is full. Please empty data.');
  }

  private register(): Register {
    const userId = this.userId();
    const { owner, keys = [] } = this.stored<Register>(REGISTER) ?? {};
    const known = [...new Set([...keys, ...this.storage.keys().filter(mayBeUnregistered)])];
    if (!userId || userId === owner) return { owner, keys: known };

    if (owner) {
      this.save(otherUserKey(owner), Object.fromEntries(known.map((key) => [key, this.stored(key)])));
      known.splice(0).forEach((key) => this.storage.remove(key));
    }
    const names = [this.accounts.user()?.emails?.[0]?.address, userId];
    const asides = names.flatMap((name) => (name ? otherUserKey(name) : []));
    const own = asides.flatMap((key) => Object.entries(this.stored<Record<string, object>>(key) ?? {}));
    own.forEach(([key, draft]) => this.save(key, draft!));
    asides.forEach((key) => this.storage.remove(key));
    const register = { owner: userId, keys: [...known, ...own.map(([key]) => key)] };
    this.save(REGISTER, register);
    return register;
  }
}

/**
 * Saves a draft after each pause in typing, and when the user leaves. `draft` must read signals, and return
 * undefined while there is nothing to save. `discard` deletes the draft and stops saving.
 */
export function keepDraft(
  key: () => string,
  draft: () => object | undefined,
  pause = TYPING_PAUSE_MS,
): { discard(): void } {
  const drafts = inject(Drafts);
  const { userId } = inject(Accounts);
  const known = new Map<string, string>();
  let unsaved: { key: string; record: object } | undefined;
  /** Keeps its value after a logout, so that the last text is still saved for its writer. */
  let writer: string | null = null;
  let isDiscarded = false;
  const save = () => {
    if (unsaved && !isDiscarded) {
      drafts.write(unsaved.key, unsaved.record, writer);
      known.set(unsaved.key, JSON.stringify(unsaved.record));
    }
    unsaved = undefined;
  };
  const follow = (at: string, record: object | undefined) => {
    if (!record || unsaved?.key !== at) save();
    if (!record) return;
    const text = JSON.stringify(record);
    if (!known.has(at)) known.set(at, text);
    unsaved = text === known.get(at) ? undefined : { key: at, record };
    writer = userId() ?? writer;
  };
  // Changes that don't concern the draft, such as the progress of an upload, must not delay saving.
  const current = computed(() => [key(), draft()] as const, { equal: isEqual });
  effect((onCleanup) => {
    const [at, record] = current();
    untracked(() => follow(at, record));
    const timer = setTimeout(save, pause);
    onCleanup(() => clearTimeout(timer));
  });
  // Also read the form at each event of a field, because the screen may close before the effect runs.
  const type = () => follow(key(), draft());
  const leave = () => {
    type();
    save();
  };
  FIELD_EVENTS.forEach((event) => addEventListener(event, type));
  LEAVE_EVENTS.forEach((event) => addEventListener(event, leave));
  inject(DestroyRef).onDestroy(() => {
    FIELD_EVENTS.forEach((event) => removeEventListener(event, type));
    LEAVE_EVENTS.forEach((event) => removeEventListener(event, leave));
    save();
  });
  return {
    discard: () => {
      isDiscarded = true;
      drafts.remove(key());
    },
  };
}
