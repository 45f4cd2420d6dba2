/** Wraps browser storage. Values that the browser refuses to store are remembered while the page is open. */
class SafeStorage {
  /** Values that the browser didn't store, and null for keys that it didn't remove. */
  private readonly memory = new Map<string, string | null>();

  /** A function, because reading `window.localStorage` can throw an error. */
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

  /** Returns false if the value is lost when the page closes. The browser then still has the old value. */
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

export const safeLocalStorage = new SafeStorage(() => window.localStorage);
export const safeSessionStorage = new SafeStorage(() => window.sessionStorage);

export const readCookie = (name: string): string | undefined =>
  document.cookie
    .split('; ')
    .find((cookie) => cookie.startsWith(`${name}=`))
    ?.slice(name.length + 1);

export const writeCookie = (name: string, value: string, seconds: number): void => {
  document.cookie = `${name}=${value}; path=/; max-age=${seconds}`;
};
