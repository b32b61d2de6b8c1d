/*
 * Lets the user pick a language and the formats of date and time. The format selects are built
 * during setup, while the language select has to wait for the list from the server. Picks stay in
 * the view's own fields until save hands them to the managers and sends the host a message whose
 * type says what has changed.
 */
import { IpcI18nEvent, IpcI18nMessageType } from '../../../shared/channels/names';
import type { Language } from '../../../shared/records';
import { SelectComponent, SelectInputModel } from '../../components/controls/select';
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import type { FormatDateAttributes, RegionalRecord } from '../../core/formats';
import { hostIpc } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { settingsTexts } from '../settingsTexts';
import { FORMAT_ROWS } from './formatRows';
import { LanguagesCollection } from './LanguagesCollection';
import template from './SettingsLocalizationView.hbs';

/**
 * A language of `false` goes with a change of formats alone.
 */
function offerRestart(language: Language | false, messageType: string): void {
  hostIpc.send(IpcI18nEvent.changeTranslation, language, messageType);
}

/** Changes nothing before `save`. Formats then hold at once, and a language from the next start on. */
@View({ className: 'settings-section' })
export class SettingsLocalizationView extends BaseView<undefined> {
  declare private formatLists: FormatDateAttributes;
  /** A copy, because the page formats by the current record itself. */
  declare private formats: RegionalRecord;
  /**
   * Empty until the request succeeds, and as long as it is empty the language form stays shut.
   */
  declare private languages: LanguagesCollection;
  declare private languageRequest: { abort(): void };
  /**
   * Set by the select's onSelect alone. The current language, with which the select starts, is not
   * copied here.
   */
  declare private chosenLanguage?: Language;
  /**
   * Stays true after the click, so that a list which arrives later can still open the form.
   */
  declare private isEditLanguage: boolean;
  /** Where the focus was when the user asked for the languages. */
  declare private isEditRegional: boolean;

  initialize(): void {
    const { formatDateService } = localizationManager;
    this.formatLists = formatDateService.createModelFormatDate().attributes as FormatDateAttributes;
    this.formats = { ...formatDateService.localTimeAndDateFormat };
    this.isEditLanguage = false;
    this.isEditRegional = false;
    // Reads formatLists, which must be filled by now.
    this.addFormatSelects();
    this.languages = new LanguagesCollection();
    // Listening starts before the request, and the select is then built from the list as parse has
    // filtered it.
    this.listenTo(this.languages, 'sync', this.addLanguageSelect);
    this.languageRequest = this.languages.fetch();
  }

  render(): this {
    const { t } = settingsTexts();
    // In the first row `current` is 'dateFormatText', so its text comes from
    // formatLists.dateFormatText.text.
    const formats = FORMAT_ROWS.map(({ title, slot, current }) => ({
      title,
      slot,
      text: this.formatLists[current].text,
    }));
    this.$el.html(
      template({
        formats,
        language: appStateManager.getLanguage().nativeName,
        languageLabel: t('changeLanguage'),
        formatsLabel: t('changeFormats'),
      }),
    );
    // The new markup has empty slots, so the format selects are put in after it. The language
    // select follows in addLanguageSelect.
    for (const { slot } of FORMAT_ROWS) this.renderSubview(slot);
    return this;
  }

  @Event('click .js-edit-language')
  editLanguage(): void {
    this.isEditLanguage = true;
    this.showLanguageForm();
  }

  @Event('click .js-edit-regional')
  editFormats(): void {
    // Opening the form is enough for save to write the formats. Where nothing was picked, the copy
    // still holds the ids in force.
    this.isEditRegional = true;
    this.openForm('regional');
  }

  /**
   * Language and formats together send LocalizationChanged, a language alone LanguageChanged,
   * formats alone DateChanged, and without either no message goes out.
   */
  save(): void {
    const { chosenLanguage, isEditRegional } = this;
    if (isEditRegional) localizationManager.handleDateFormat(this.formats);
    appStateManager.setLanguage(chosenLanguage);
    if (chosenLanguage) {
      const { LocalizationChanged, LanguageChanged } = IpcI18nMessageType;
      offerRestart(chosenLanguage, isEditRegional ? LocalizationChanged : LanguageChanged);
    } else if (isEditRegional) {
      offerRestart(false, IpcI18nMessageType.DateChanged);
    }
  }

  remove(options?: unknown): this {
    // The request may still be running when the page is left, and its answer is no longer wanted.
    this.languageRequest.abort();
    return super.remove(options);
  }

  private addFormatSelects(): void {
    for (const { title, slot, list, current, id, minWidth } of FORMAT_ROWS) {
      const model = new SelectInputModel({
        title: `${localizationManager.get(title)}:`,
        items: this.formatLists[list],
        value: this.formatLists[current],
        minWidth,
        displayFn: ({ text }) => text,
        compareWith: (one, other) => one.id === other.id,
        onSelect: (format) => {
          // A pick in the time row writes the entry's id to formats.timeFormatID. This touches the
          // copy, and the record in force waits for save.
          this.formats[id] = format.id;
        },
      });
      this.registerSubview(slot, new SelectComponent({ model }));
    }
  }

  private addLanguageSelect(): void {
    const model = new SelectInputModel<Language>({
      title: `${localizationManager.get('user-profile-language')}:`,
      items: this.languages.toJSON(),
      value: appStateManager.getLanguage(),
      minWidth: 130,
      displayFn: ({ nativeName }) => nativeName,
      // toJSON gives new objects, so the current language is found among them by its code and not
      // by identity.
      compareWith: (one, other) => one.code === other.code,
      onSelect: (language) => {
        this.chosenLanguage = language;
      },
    });
    this.registerSubview('language-select', new SelectComponent({ model }));
    this.renderSubview('language-select');
    // Opens the form for a user who clicked before the list was there; without a click it does
    // nothing.
    this.showLanguageForm();
  }

  /** Without languages there is nothing to choose, and the current one stays in sight. */
  private showLanguageForm(): void {
    if (!this.isEditLanguage || this.languages.length === 0) return;
    this.openForm('language');
  }

  /** The button that has asked for it goes, and leaves the focus to the form. */
  private openForm(name: 'language' | 'regional'): void {
    this.$(`#view-${name}, #edit-button-${name}`).prop('hidden', true);
    const $form = this.$(`#edit-${name}`).prop('hidden', false);
    // The form must be visible by now, because a hidden button cannot take the focus.
    takeFocus($form.find('button')[0]);
  }
}
