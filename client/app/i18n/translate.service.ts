import { computed, Injectable, signal } from '@angular/core';

type Dictionary = ReadonlyMap<string, string>;

/** The default language: every text of the client is written in it, and is the key of its translation. */
export const RO = 'ro';

/** Loaded for its readers only. In a language that has none every text stays Romanian. */
const loadDictionary = async (language: string): Promise<Dictionary> =>
  language === 'en' ? (await import('./english/english')).ENGLISH : new Map();

/** Where the reader's choice of language is kept. */
export const LANGUAGE_KEY = 'i18n';

export const storedLanguage = (): string => localStorage.getItem(LANGUAGE_KEY) || RO;

/** Knows the current language and looks texts up by their Romanian wording. */
@Injectable({ providedIn: 'root' })
export class TranslateService {
  private readonly language = signal(RO);
  private readonly dictionary = signal<Dictionary>(new Map());
  private readonly defaultLanguage = computed(() => this.language() === RO);
  private wanted = RO;

  get currentLang(): string {
    return this.language();
  }

  get isDefaultLang(): boolean {
    return this.defaultLanguage();
  }

  /** Makes the language current once its dictionary is here; where it can't be had, nothing changes. */
  async use(language?: string | null): Promise<void> {
    const code = language || RO;
    this.wanted = code;
    const dictionary = await loadDictionary(code).catch(() => undefined);
    if (!dictionary || this.wanted !== code) return;
    this.dictionary.set(dictionary);
    this.language.set(code);
    document.documentElement.lang = code;
  }

  /** The reader's own choice: it holds for later visits too. */
  choose(language: string): Promise<void> {
    localStorage.setItem(LANGUAGE_KEY, language);
    return this.use(language);
  }

  /** The text in the current language, or the text itself where no translation is known. */
  instant<T extends string | null | undefined>(text: T): T | string {
    return (text && this.dictionary().get(text)) || text;
  }
}
