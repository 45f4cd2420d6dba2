import { DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { safeSessionStorage, safeLocalStorage } from '@app/data/browser-storage';
import { REGISTER } from './older-drafts';

/** Where the drafts of others wait who have written on this device. */
const asideKey = (owner: string): string => `${REGISTER}-${owner}`;
/** Questions and answers may be older than the register. */
const isOlder = (key: string): boolean => /^\w{17}$|-(q|fq|fc|vm)$/.test(key);

interface Register {
  /** Whose drafts lie under their keys: who has written here last. Of older ones, only their writer's address is known. */
  owner?: string;
  keys: string[];
}

/** Phones may end a page that lies behind another app, without a word. */
const LEAVING = ['pagehide', 'visibilitychange'];

/** Typing that has rested this long, in milliseconds, is kept. */
const TYPING_PAUSE = 3000;

/**
 * What the user is writing and the server doesn't have yet, kept on the device as JSON. Drafts belong to the one
 * who wrote them: they wait while nobody is signed in, or somebody else is. Remove a draft only after the server has
 * accepted what it held.
 */
@Injectable({ providedIn: 'root' })
export class Drafts {
  private readonly accounts = inject(Accounts);
  readonly userId = this.accounts.userId;
  /** Each draft as this tab has read or written it last: what differs is another tab's. */
  private readonly seen = new Map<string, string | null>();

  /** What an administrator writes in somebody's place stays in the tab: the device has the administrator's own drafts. */
  private get kept(): typeof safeLocalStorage {
    return untracked(this.accounts.isImpersonating) ? safeSessionStorage : safeLocalStorage;
  }

  /** Undefined when there is none, or none that can be read. The caller checks what the record holds. */
  read<T>(key: string): Partial<T> | undefined {
    const isOwn = untracked(this.userId) && this.register().keys.includes(key);
    this.seen.set(key, this.kept.get(key));
    return isOwn ? this.stored<T>(key) : undefined;
  }

  /** A login may end while its user is writing: then the text is still that one's. */
  write(key: string, draft: object, writer = untracked(this.userId)): void {
    if (!writer) return;
    const { owner, keys } = this.register();
    if (writer !== owner)
      return this.save(asideKey(writer), { ...this.stored(asideKey(writer)), [key]: draft });
    if (!keys.includes(key)) this.save(REGISTER, { owner, keys: [...keys, key] });
    this.save(key, draft);
  }

  /** What another tab has written since stays. */
  remove(...drafts: string[]): void {
    if (!untracked(this.userId)) return;
    const isAnothers = (key: string) => this.seen.has(key) && this.seen.get(key) !== this.kept.get(key);
    const removed = drafts.filter((key) => !isAnothers(key));
    removed.forEach((key) => this.kept.remove(key));
    const { owner, keys } = this.register();
    this.save(REGISTER, { owner, keys: keys.filter((key) => !removed.includes(key)) });
  }

  private stored<T>(key: string): Partial<T> | undefined {
    try {
      const record = JSON.parse(this.kept.get(key) ?? 'null');
      return record && typeof record === 'object' ? record : undefined;
    } catch {
      return undefined;
    }
  }

  private save(key: string, record: object): void {
    const text = JSON.stringify(record);
    this.seen.set(key, text);
    const isKept = this.kept.set(key, text);
    if (!isKept) console.error('Local storage is full. Please empty data.');
  }

  /** Of whoever is signed in, or was last. Where that is somebody else than before, their drafts change places. */
  private register(): Register {
    const userId = untracked(this.userId);
    const { owner, keys = [] } = this.stored<Register>(REGISTER) ?? {};
    const known = [...new Set([...keys, ...this.kept.keys().filter(isOlder)])];
    if (!userId || userId === owner) return { owner, keys: known };

    if (owner) {
      this.save(asideKey(owner), Object.fromEntries(known.map((key) => [key, this.stored(key)])));
      known.splice(0).forEach((key) => this.kept.remove(key));
    }
    const names = [untracked(this.accounts.user)?.emails?.[0]?.address, userId];
    const asides = names.flatMap((name) => (name ? asideKey(name) : []));
    const own = asides.flatMap((key) => Object.entries(this.stored<Record<string, object>>(key) ?? {}));
    own.forEach(([key, draft]) => this.save(key, draft!));
    asides.forEach((key) => this.kept.remove(key));
    const register = { owner: userId, keys: [...known, ...own.map(([key]) => key)] };
    this.save(REGISTER, register);
    return register;
  }
}

/**
 * Keeps a draft up to date while the calling component lives: once typing rests, when the page is left or covered, and
 * when the component goes. `draft` reads signals (see `formValue` for a form) and yields undefined while there is nothing
 * to keep: until a former draft has been restored, and while it is being sent. `discard` ends it all, for what was sent
 * or given up.
 */
export function keepDraft(
  key: () => string,
  draft: () => object | undefined,
  pause = TYPING_PAUSE,
): { discard(): void } {
  const drafts = inject(Drafts);
  const { userId } = inject(Accounts);
  /** What was there from the start, or is kept already. */
  const known = new Map<string, string>();
  let unsaved: { key: string; record: object } | undefined;
  /** Also once that one's login has ended. */
  let writer: string | null = null;
  let isDiscarded = false;
  const save = () => {
    if (unsaved && !isDiscarded) {
      drafts.write(unsaved.key, unsaved.record, writer);
      known.set(unsaved.key, JSON.stringify(unsaved.record));
    }
    unsaved = undefined;
  };
  const follow = () => {
    const [at, record] = [key(), draft()];
    if (!record || unsaved?.key !== at) save();
    if (!record) return;
    const text = JSON.stringify(record);
    if (!known.has(at)) known.set(at, text);
    unsaved = text === known.get(at) ? undefined : { key: at, record };
    writer = untracked(userId) ?? writer;
  };
  effect((onCleanup) => {
    follow();
    const timer = setTimeout(save, pause);
    onCleanup(() => clearTimeout(timer));
  });
  // On a busy phone, the press that closes the screen may come before the last letters have been drawn.
  const type = () => untracked(follow);
  const leave = () => {
    type();
    save();
  };
  addEventListener('input', type);
  LEAVING.forEach((event) => addEventListener(event, leave));
  inject(DestroyRef).onDestroy(() => {
    removeEventListener('input', type);
    LEAVING.forEach((event) => removeEventListener(event, leave));
    save();
  });
  return {
    discard: () => {
      isDiscarded = true;
      drafts.remove(untracked(key));
    },
  };
}
