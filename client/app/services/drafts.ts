import { DestroyRef, effect, inject, Injectable, untracked } from '@angular/core';
import { Accounts } from '@app/data/accounts';
import { inTab, onDevice } from '@app/data/kept';

/** Says of the drafts on this device whose they are. */
const OWNERS = 'drafts';

/** Phones may end a page that lies behind another app, without a word. */
const LEAVING = ['pagehide', 'visibilitychange'];

/** Typing that has rested this long, in milliseconds, is kept. */
const TYPING_PAUSE = 3000;

/** The key of a mark on a draft that is being sent. Where it outlives its page, what was written never left. */
export const leavingKey = (key: string): string => `${key}-leaving`;

/**
 * What the user is writing and the server doesn't have yet, kept on the device as JSON. Drafts belong to the one who wrote
 * them: nobody else on the device sees, changes or removes them. Remove a draft only after the server has accepted what it
 * held.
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
    return this.parse(this.placeOf(key));
  }

  /** Of all that this user has written here. */
  keys(): readonly string[] {
    const owners = this.owners();
    return Object.keys(owners).filter((place) => owners[place] === untracked(this.userId));
  }

  /** A login may end while its user is writing: then the text is still that one's. */
  write(key: string, draft: object, writer = untracked(this.userId)): void {
    if (!writer) return;
    const place = this.placeOf(key, writer);
    const owners = this.owners();
    if (!owners[place]) this.kept.set(OWNERS, JSON.stringify({ ...owners, [place]: writer }));
    const isKept = this.kept.set(place, JSON.stringify(draft));
    if (!isKept) console.error('Local storage is full. Please empty data.');
  }

  remove(...keys: string[]): void {
    const owners = this.owners();
    for (const place of keys.map((key) => this.placeOf(key))) {
      this.kept.remove(place);
      delete owners[place];
    }
    this.kept.set(OWNERS, JSON.stringify(owners));
  }

  /** The key itself, unless somebody else on this device has a draft there. One whose writer is unknown is anybody's. */
  private placeOf(key: string, userId = untracked(this.userId)): string {
    const owner = this.owners()[key];
    return !owner || owner === userId ? key : `${userId}-${key}`;
  }

  private owners(): Partial<Record<string, string>> {
    return this.parse(OWNERS) ?? {};
  }

  private parse<T>(place: string): Partial<T> | undefined {
    try {
      const stored = JSON.parse(this.kept.get(place) ?? 'null');
      return stored && typeof stored === 'object' ? stored : undefined;
    } catch {
      return undefined;
    }
  }
}

/**
 * Keeps a draft up to date while the calling component lives: once typing rests, when the page is left or covered, and
 * when the component goes. `draft` reads signals (see `valueOf` for a form) and yields undefined while there is nothing
 * to keep: until a former draft has been restored, and while it is being sent. `discard` ends it all, for what was sent
 * or given up.
 */
export function keepDraft(key: () => string, draft: () => object | undefined): { discard(): void } {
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
    const timer = setTimeout(save, TYPING_PAUSE);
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
