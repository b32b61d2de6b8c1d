/*
 * Connects the language channels of the pages to the i18n service: the running language, single
 * texts and a change of language. Building the object is enough, as its constructor ends by
 * initializing it.
 */
import type { Off } from '../../../runtime/api';
import { IpcI18nEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator } from '../channels';
import { inject, injectable, TYPES } from '../container';
import type { I18nService } from './I18nService';

@injectable()
export class I18nMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.I18n) private readonly service: I18nService,
  ) {
    super(logger, 'I18n');
    // Comes last because `service` is assigned only after super returns, and the listeners need
    // it.
    this.initialize();
  }

  protected listen(): Off[] {
    return [
      this.channels.on(IpcI18nEvent.getLanguage, () => this.service.findLanguageByCode(this.service.i18n.language)),
      this.channels.on(IpcI18nEvent.getTranslation, (_from, key) => this.service.i18n.t(key)),
      this.channels.on(IpcI18nEvent.changeTranslation, (_from, language, messageType) =>
        this.service.changeTranslation(language, messageType),
      ),
    ];
  }
}
