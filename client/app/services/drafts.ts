import { DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { inTab, onDevice } from '@app/data/kept';

/** Names the drafts on this device, and whose they are. */
const REGISTER = 'drafts';

interface Register {
  owner: string;
  keys: string[];
}

/** Phones may end a page that lies behind another app, without a word. */
const LEAVING = ['pagehide', 'visibilitychange'];

/** Typing that has rested this long, in milliseconds, is kept. */
const TYPING_PAUSE = 3000;

/** The key of a mark on a draft that is being sent. Where it outlives its page, what was written never left. */
export const leavingKey = (key: string): string => `${key}-leaving`;

/**
 * What the user is writing and the server doesn't have yet, kept on the device as JSON. Drafts belong to the one
 * who wrote them: they wait while nobody is signed in, and when somebody else is, they are gone. Remove a draft only
 * after the server has accepted what it held.
 */
@Injectable({ providedIn: 'root' })
export class Drafts {
  private readonly accounts = inject(Accounts);
  private readonly userId = this.accounts.userId;

  /** What an administrator writes in somebody's place stays in the tab: the device has the administrator's own drafts. */
  private get kept(): typeof onDevice {
    return untracked(this.accounts.isImpersonating) ? inTab : onDevice;
  }

  /** Undefined when there is none, or none that can be read. The caller checks what the record holds. */
  read<T>(key: string): Partial<T> | undefined {
    if (!this.keys().includes(key)) return undefined;
    try {
      const draft = JSON.parse(this.kept.get(key) ?? 'null');
      return draft && typeof draft === 'object' ? draft : undefined;
    } catch {
      return undefined;
    }
  }

  /** Of all that this user has written here. */
  keys(): readonly string[] {
    return this.register()?.keys ?? [];
  }

  /** A login may end while its user is writing: then the text is still that one's. */
  write(key: string, draft: object, writer = untracked(this.userId)): void {
    const register = this.register(writer);
    if (!register) return;
    const { owner, keys } = register;
    if (!keys.includes(key)) this.save({ owner, keys: [...keys, key] });
    const isKept = this.kept.set(key, JSON.stringify(draft));
    if (!isKept) console.error('Local storage is full. Please empty data.');
  }

  remove(...removed: string[]): void {
    const register = this.register();
    if (!register) return;
    removed.forEach((key) => this.kept.remove(key));
    this.save({ ...register, keys: register.keys.filter((key) => !removed.includes(key)) });
  }

  private save(register: Register): void {
    this.kept.set(REGISTER, JSON.stringify(register));
  }

  /** The user's own; another user's drafts go. */
  private register(owner = untracked(this.userId)): Register | undefined {
    if (!owner) return undefined;
    let known: Register | null = null;
    try {
      known = JSON.parse(this.kept.get(REGISTER) ?? 'null');
    } catch {
      // Nothing that was kept can be found any more.
    }
    if (known?.owner === owner) return known;
    // Somebody else has been here since.
    if (known && owner !== untracked(this.userId)) return undefined;
    known?.keys.forEach((key) => this.kept.remove(key));
    const register = { owner, keys: [] };
    this.save(register);
    return register;
  }
}

/**
 * Keeps a draft up to date while the calling component lives: once typing rests, when the page is left or covered, and
 * when the component goes. `draft` reads signals (see `valueOf` for a form) and yields undefined while there is nothing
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
