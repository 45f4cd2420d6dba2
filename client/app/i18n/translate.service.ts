import { computed, inject, Injectable, signal } from '@angular/core';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PageReloader } from '@app/data/page-reloader';

type Dictionary = ReadonlyMap<string, string>;

/** The default language: every text of the client is written in it, and is the key of its translation. */
export const RO = 'ro';

/** Romanian texts need none. It is always the same one, since another one means that every text is looked up anew. */
const EMPTY: Dictionary = new Map();

/** Loaded for its readers only. */
async function loadDictionary(language: string, isWhole: boolean): Promise<Dictionary> {
  if (language !== 'en') return EMPTY;
  if (isWhole) return (await import('./english/english')).ENGLISH;
  return new Map((await import('./english/start')).start.flatMap(Object.entries<string>));
}

/** Where the reader's choice of language is kept. */
export const LANGUAGE_KEY = 'i18n';

export const isLanguage = (code: string | null): code is string => code === RO || code === 'en';

export const storedLanguage = (): string => safeLocalStorage.get(LANGUAGE_KEY) ?? RO;

/** Knows the current language and looks texts up by their Romanian wording. */
@Injectable({ providedIn: 'root' })
export class TranslateService {
  private readonly language = signal(RO);
  private readonly dictionary = signal(EMPTY);
  private readonly defaultLanguage = computed(() => this.language() === RO);
  private readonly newBuild = inject(PageReloader);
  private wanted = RO;
  /** Every screen's texts are wanted, not only those of the start page. */
  private isWhole = false;
  private whole: Promise<void> | undefined;

  get currentLang(): string {
    return this.language();
  }

  get isDefaultLang(): boolean {
    return this.defaultLanguage();
  }

  /**
   * Makes the language current once its dictionary is here; until it can be had, nothing changes. Whatever isn't one
   * of the client's languages means Romanian.
   */
  async use(language: string): Promise<void> {
    const code = isLanguage(language) ? language : RO;
    this.wanted = code;
    const { isWhole } = this;
    const dictionary = await loadDictionary(code, isWhole).catch(() => void this.newBuild.reload());
    if (!dictionary || this.wanted !== code || this.isWhole !== isWhole) return;
    this.dictionary.set(dictionary);
    this.language.set(code);
    // Even the same value has the browser style the whole page again.
    if (document.documentElement.lang !== code) document.documentElement.lang = code;
  }

  /** What any screen but the start page waits for before it opens. */
  loadAll(): Promise<void> {
    this.isWhole = true;
    return (this.whole ??= this.use(this.wanted));
  }

  /** The reader's own choice: it holds for later visits too. */
  choose(language: string): Promise<void> {
    safeLocalStorage.set(LANGUAGE_KEY, language);
    return this.use(language);
  }

  /** The text in the current language, or the text itself where no translation is known. */
  instant<T extends string | null | undefined>(text: T): T | string {
    return (text && this.dictionary().get(text)) || text;
  }
}
