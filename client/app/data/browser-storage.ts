/** Wraps the browser's storage. Values that can't be stored are remembered until the page closes. */
class SafeStorage {
  /** Values that couldn't be stored, and null for keys that couldn't be removed. */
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

  /** Returns false if the value couldn't be stored, and will be lost when the page closes. */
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
  const secure = location.protocol === 'https:' ? '; secure' : '';
  document.cookie = `${name}=${value}; path=/; max-age=${seconds}${secure}`;
};
