import { computed, inject, Injectable, signal } from '@angular/core';
import { safeLocalStorage } from '@app/data/browser-storage';
import { PageReloader } from '@app/data/page-reloader';

type Dictionary = ReadonlyMap<string, string>;

/** The default language. Romanian texts are the keys of their translations. */
export const RO = 'ro';

/** Always the same empty map, because a new map would update every text on the screen. */
const EMPTY: Dictionary = new Map();

async function loadDictionary(language: string, needsAllTexts: boolean): Promise<Dictionary> {
  if (language !== 'en') return EMPTY;
  if (needsAllTexts) return (await import('./english/english')).ENGLISH;
  return new Map((await import('./english/start')).start.flatMap(Object.entries<string>));
}

export const LANGUAGE_KEY = 'i18n';

export const isLanguage = (code: string | null): code is string => code === RO || code === 'en';

export const storedLanguage = (): string => safeLocalStorage.get(LANGUAGE_KEY) ?? RO;

@Injectable({ providedIn: 'root' })
export class TranslateService {
  private readonly language = signal(RO);
  private readonly dictionary = signal(EMPTY);
  private readonly defaultLanguage = computed(() => this.language() === RO);
  private readonly pageReloader = inject(PageReloader);
  private wanted = RO;
  private needsAllTexts = false;
  private allTexts: Promise<void> | undefined;

  get currentLang(): string {
    return this.language();
  }

  get isDefaultLang(): boolean {
    return this.defaultLanguage();
  }

  /** Switches to the language once its texts have loaded, or to Romanian if the language is unsupported. */
  async use(language: string): Promise<void> {
    const code = isLanguage(language) ? language : RO;
    this.wanted = code;
    const { needsAllTexts } = this;
    const dictionary = await loadDictionary(code, needsAllTexts).catch(() => {
      // The next `loadAll` tries again.
      this.allTexts = undefined;
      void this.pageReloader.reload();
    });
    if (!dictionary || this.wanted !== code || this.needsAllTexts !== needsAllTexts) return;
    this.dictionary.set(dictionary);
    this.language.set(code);
    // Setting even the same value makes the browser restyle the whole page.
    if (document.documentElement.lang !== code) document.documentElement.lang = code;
  }

  /** Loads the texts of all screens, not only of the start page. */
  loadAll(): Promise<void> {
    this.needsAllTexts = true;
    return (this.allTexts ??= this.use(this.wanted));
  }

  choose(language: string): Promise<void> {
    safeLocalStorage.set(LANGUAGE_KEY, language);
    return this.use(language);
  }

  /** Returns the translation of a Romanian text, or the text itself if the translation is missing. */
  instant<T extends string | null | undefined>(text: T): T | string {
    return (text && this.dictionary().get(text)) || text;
  }
}
