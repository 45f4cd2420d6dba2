/** Browsers may refuse to keep anything, or have no room left: then this page remembers it while it is open. */
class Kept {
  /** What the browser didn't take; null is what it didn't remove. */
  private readonly memory = new Map<string, string | null>();

  /** Merely asking for the storage can throw. */
  constructor(private readonly storage: () => Storage) {}

  get(key: string): string | null {
    const remembered = this.memory.get(key);
    if (remembered !== undefined) return remembered;
    try {
      return this.storage().getItem(key);
    } catch {
      return null;
    }
  }

  keys(): string[] {
    try {
      return Object.keys(this.storage());
    } catch {
      return [];
    }
  }

  /** Says whether it outlives this page. If not, what was kept before does. */
  set(key: string, value: string): boolean {
    try {
      this.storage().setItem(key, value);
      this.memory.delete(key);
      return true;
    } catch {
      this.memory.set(key, value);
      return false;
    }
  }

  remove(key: string): void {
    try {
      this.storage().removeItem(key);
      this.memory.delete(key);
    } catch {
      this.memory.set(key, null);
    }
  }
}

/** What this browser keeps from visit to visit. */
export const safeLocalStorage = new Kept(() => window.localStorage);
/** What this tab keeps when its page is loaded anew. */
export const safeSessionStorage = new Kept(() => window.sessionStorage);

export const readCookie = (name: string): string | undefined =>
  document.cookie
    .split('; ')
    .find((cookie) => cookie.startsWith(`${name}=`))
    ?.slice(name.length + 1);

export const writeCookie = (name: string, value: string, seconds: number): void => {
  document.cookie = `${name}=${value}; path=/; max-age=${seconds}`;
};
