/*
 * Chooses the page's language, holds its dictionary and turns keys, counts and values into the
 * text that is shown. `init` creates the format service, starts answering the channel, sets the
 * date locale and only then picks the dictionary and calls `onReady`. Text lookups all end in
 * `findEntry`, and when an entry is missing the caller gets the key itself back. Plural forms
 * follow the language in `I18nStore`, which is state apart from the dictionary held here.
 */
import { APP_EVENTS, channel } from '../bus';
import { FormatDateService, getLongDateFormats, type LongDateFormats, type RegionalRecord } from '../formats';
import { localStorageManager } from '../storage';
import { applyDateLocale } from './dateLocales';
import {
  type Dictionary,
  type DictionaryEntry,
  englishDictionary,
  type ListKey,
  russianDictionary,
} from './dictionaries';
import { I18nStore } from './I18nStore';
import { getSupportedLanguage, LANGUAGE } from './language';
import { fillAllPlaceholders, fillPlaceholders, type PlaceholderValues } from './placeholders';
import { pluralIndex } from './pluralIndex';

const LANGUAGE_COOKIE = 'lang';

interface LanguageChoice {
  code: string;
}

/** Holds one dictionary for the whole run of the page: another language takes a restart. */
export class LocalizationManager {
  dictionary?: Dictionary;
  /** Exists from `init` on. */
  formatDateService!: FormatDateService;
  readonly setStoreLanguage = I18nStore.getState().setLanguage;
  /**
   * Keys already warned about, so a view that renders again and again logs a missing key once.
   */
  private readonly reportedKeys = new Set<string>();

  init(language: LanguageChoice, onReady?: () => void): void {
    // `setLocale` below asks this service for its patterns, so it has to exist first.
    this.formatDateService = new FormatDateService();
    // The first route runs inside `onReady`, and its views may already ask the channel for texts.
    this.answerRequests();
    this.setLocale(language);
    this.fetchDictionary(language, onReady);
  }

  stopListening(): void {
    const requests = channel('localization-channel');
    requests.stopReplying(APP_EVENTS.LOCALIZATION_GET_TEXT);
    requests.stopReplying(APP_EVENTS.LOCALIZATION_GET_FORMATING);
    requests.stopReplying(APP_EVENTS.LOCALIZATION_GET_PLURAL);
  }

  getLanguage(): string {
    // A stored choice wins over the browser's language; a missing or empty cookie falls through to
    // the browser.
    return localStorageManager.getCookie(LANGUAGE_COOKIE) || getSupportedLanguage(navigator.language);
  }

  setLocale({ code }: LanguageChoice): void {
    this.setLocaleWith(code, this.formatDateService.getCustomizationFormat());
  }

  setRuLocale(patterns: LongDateFormats): void {
    this.setStoreLanguage(LANGUAGE.RUSSIAN);
    applyDateLocale(LANGUAGE.RUSSIAN, patterns);
  }

  setEnLocale(patterns: LongDateFormats): void {
    this.setStoreLanguage(LANGUAGE.ENGLISH);
    applyDateLocale(LANGUAGE.ENGLISH, patterns);
  }

  /**
   * The language stays what `getLanguage` tells; the long patterns come from the record itself
   * instead of the format service.
   */
  handleDateFormat(record: RegionalRecord): void {
    this.formatDateService.formattingList(record);
    // Views are rebuilt within the announcement, so the new patterns must be in place before it.
    this.setLocaleWith(this.getLanguage(), getLongDateFormats(record));
    this.formatDateService.updateFormatState();
  }

  fetchDictionary({ code }: LanguageChoice, onReady?: () => void): void {
    localStorageManager.setCookie(LANGUAGE_COOKIE, code);
    // A dictionary already held is kept: a second call with another code changes the cookie but
    // not the texts, unless `resetDictionary` ran in between. Every code but the English one gets
    // Russian.
    this.dictionary ??= code === LANGUAGE.ENGLISH ? englishDictionary : russianDictionary;
    if (typeof onReady === 'function') onReady();
  }

  resetDictionary(): void {
    this.dictionary = undefined;
  }

  get(key: ListKey): readonly string[];
  get(key: string): string;
  get(key: string): DictionaryEntry {
    return this.findEntry(key) ?? key;
  }

  dictionaryFormatting(text: string, values: PlaceholderValues): string {
    return fillPlaceholders(text, values);
  }

  /**
   * A list entry gives its first form. Placeholders without a value stay visible: "%n of %n" with
   * the single value 3 becomes "3 of %n".
   */
  getFormatting(key: string, values: PlaceholderValues): string {
    return fillPlaceholders(this.findForm(key, 0) ?? key, values);
  }

  /**
   * In Russian 21 picks `one`, 3 picks `few` and 11 picks `many`; in English 21 picks `many`.
   */
  plural<Form>(count: number, one: Form, few: Form, many: Form): Form {
    return ([one, few, many] as const)[this.pluralIndex(count)];
  }

  pluralIndex(count: number): 0 | 1 | 2 {
    return pluralIndex(count, I18nStore.getState().language);
  }

  pluralIndexBoolean(flag: unknown): 0 | 1 {
    return flag ? 1 : 0;
  }

  /** With `asFlag` the count is a condition that chooses between the two forms of the entry. */
  getPluralisation(key: string, count: number | boolean | null | undefined, asFlag = false): string {
    // An empty text or an empty list counts as missing here too, so the key is shown instead of
    // nothing.
    if (!this.findEntry(key)?.length) return key;
    // A null count becomes 0 and takes the third form. As a flag, a truthy count takes the second
    // form and a falsy one the first.
    return this.findForm(key, asFlag ? this.pluralIndexBoolean(count) : this.pluralIndex(Number(count))) ?? '';
  }

  /**
   * The count only selects the form; to appear in the text it must also be among `values`.
   */
  getPluralisationAndFormatting(key: string, count: number, values: PlaceholderValues): string {
    return fillAllPlaceholders(this.findForm(key, this.pluralIndex(count)) ?? key, values);
  }

  /**
   * An index beyond the end of a list gives the key back.
   */
  getCase(key: string, caseIndex: number): string {
    return this.findForm(key, caseIndex) ?? key;
  }

  getCaseAndFormatting(key: string, caseIndex: number, values: PlaceholderValues): string {
    return fillAllPlaceholders(this.getCase(key, caseIndex), values);
  }

  private setLocaleWith(code: string, patterns: LongDateFormats): void {
    if (code === LANGUAGE.ENGLISH) this.setEnLocale(patterns);
    else this.setRuLocale(patterns);
  }

  private answerRequests(): void {
    const requests = channel('localization-channel');
    requests.reply(APP_EVENTS.LOCALIZATION_GET_TEXT, (key: string) => this.get(key));
    requests.reply(APP_EVENTS.LOCALIZATION_GET_FORMATING, (request: { text: string; formatting: PlaceholderValues }) =>
      this.getFormatting(request.text, request.formatting),
    );
    requests.reply(APP_EVENTS.LOCALIZATION_GET_PLURAL, (request: { text: string; count: number }) =>
      this.getPluralisation(request.text, request.count),
    );
  }

  /** A plain text serves as every form of itself. */
  private findForm(key: string, index: number): string | undefined {
    const entry = this.findEntry(key);
    return typeof entry === 'string' ? entry : entry?.[index];
  }

  private findEntry(key: string): DictionaryEntry | undefined {
    // Before the dictionary is set a lookup fails silently and records nothing, so the key can
    // still be reported later.
    if (!this.dictionary) return undefined;
    // Only own keys count, so a key such as "constructor" doesn't find a member inherited from
    // `Object.prototype`.
    if (Object.hasOwn(this.dictionary, key)) return this.dictionary[key];
    if (!this.reportedKeys.has(key)) console.warn(`[i18n] No template found for key "${key}"`);
    this.reportedKeys.add(key);
    return undefined;
  }
}

export const localizationManager = new LocalizationManager();

declare module '../injector' {
  interface PageServices {
    'localization.manager': LocalizationManager;
  }
}
