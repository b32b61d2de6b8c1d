/*
 * Holds the translator of the running process and handles requests to change the language. A
 * change goes into the settings, then the user is asked about a restart; the translator itself
 * stays as the constructor built it, so the question appears in the old language.
 */
import type { DesktopRuntime } from '../../../runtime/api';
import { IpcI18nMessageType } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { LANGUAGES, type Language } from '../../../shared/records';
import { inject, injectable, TYPES } from '../container';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import type { ApplicationStateService } from '../state/ApplicationStateService';
import { createTranslator, type Translator } from './createTranslator';

/**
 * Holds dictionary keys, which are translated only when the question is asked. The key type is
 * unknown, so whatever type a caller sends can be looked up and at worst finds nothing.
 */
const RESTART_TEXTS = new Map<unknown, [title: string, message: string]>([
  [IpcI18nMessageType.LocalizationChanged, ['menu-service-localization', 'menu-service-localization-message']],
  [IpcI18nMessageType.LanguageChanged, ['menu-service-language', 'menu-service-language-message']],
  [IpcI18nMessageType.DateChanged, ['menu-service-date-and-time', 'menu-service-date-and-time-message']],
]);

/** The running language is fixed for the life of the process: a change is stored and holds from the next start. */
@injectable()
export class I18nService {
  readonly languages = LANGUAGES;
  /**
   * Reordering LANGUAGES would change this fallback.
   */
  readonly defaultLanguage = LANGUAGES[0];
  readonly i18n: Translator;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    this.i18n = createTranslator(settings.get('APP_LANGUAGE').code);
  }

  findLanguageByCode(code: string): Language {
    const language = this.languages.find((candidate) => candidate.code === code);
    if (language) return language;
    this.logger.error(
      `Failed while trying to find language code ${code} in languages list ${JSON.stringify(this.languages)}`,
    );
    return this.defaultLanguage;
  }

  async changeTranslation(language?: Language | string | false | null, messageType?: string | null): Promise<void> {
    // Null, undefined, false and an empty string store nothing, yet the restart question still
    // follows.
    if (language) {
      this.settings.set('APP_LANGUAGE', typeof language === 'string' ? this.findLanguageByCode(language) : language);
    }
    const { t } = this.i18n;
    // An unknown message type gives an empty title and message; the detail and the buttons are
    // shown regardless.
    const [title = '', message = ''] = RESTART_TEXTS.get(messageType)?.map(t) ?? [];
    const answer = await this.runtime.dialogs.message({
      parent: this.applicationState.findMainWindow(),
      kind: 'info',
      title,
      message,
      detail: t('restart-app-now'),
      buttons: [t('Yes'), t('No')],
      cancelButton: 1,
    });
    // Answers are button indexes: 0 is "Yes", and 1, also the cancel button, is "No".
    if (answer === 0) await this.applicationState.handleApplicationRelaunch();
  }
}
