import { takeFocus } from '../components/focus';
import { BasePopupView, mayLoseInput, type PopupEvent, setButtonDisabled } from '../components/popup';
import { View } from '../components/view';
import { sendForm, tellRefusal } from '../connection/rest';
import { endWithSession } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { hostIpcHelpers } from '../core/host';
import { localizationManager } from '../core/i18n';
import { injector } from '../core/injector';
import { Event } from '../core/mvc';
import template from './SettingsMainView.hbs';
import { SettingsEntry, SettingsMenuItemView } from './SettingsMenuItemView';
import { SETTINGS_SECTION_TYPE, type SectionView, sectionsOfUser } from './sections';
import { settingsTexts } from './settingsTexts';
import './SettingsMainView.css';
import './blocks.css';

export interface SettingsOptions {
  /** The section to begin with; the first one when the user has no such section. */
  active?: string;
  /** Called after each Save, whose button then joins a call. */
  onSubmit?(): void;
  /** No list of sections, and Save closes the dialog over any error. */
  isSingleSetting?: boolean;
}

interface Shown {
  type: string;
  view: SectionView;
}

/** Shows one section at a time. Only that one is saved, and leaving it drops what was changed there; for a text it asks. */
@View({ className: 'popup-layout', escapeEvent: 'settingsMainView', enterSubmittedEvent: 'settingsMainView' })
export class SettingsMainView extends BasePopupView<undefined, SettingsOptions> {
  declare private entries: SettingsEntry[];
  declare private shown?: Shown;
  declare private errorText: string;
  declare private isSaving?: boolean;
  /** Something may have been chosen or written in the shown section. */
  declare private isTouched: boolean;

  initialize(): void {
    super.initialize();
    this.subviews = new Map();
    this.errorText = '';
    this.entries = sectionsOfUser().map((section) => new SettingsEntry({ ...section, active: false }));
    for (const entry of this.entries) {
      const item = new SettingsMenuItemView({ model: entry });
      this.registerSubview(entry.get('type') as string, item);
      this.listenTo(item, 'select', () => this.goToSection(entry));
    }
    injector.get('settings.model').set({ visibility: true });
    // So that Escape leaves the open chat alone.
    if (!appStateManager.getCurrentContainer()) appStateManager.setCurrentContainer(this.cid);

    this.listenTo(eventBus, APP_EVENTS.APP_SETTINGS_ERROR, this.showError);
    this.listenTo(channel('chats-channel'), APP_EVENTS.SETTINGS_USER_CLOSE, () => this.handleCancel());
    endWithSession(this);
    // Some controls keep their clicks to themselves.
    for (const act of ['click', 'input']) this.el.addEventListener(act, (event) => this.noteTouch(event), true);
  }

  render(): this {
    const { onSubmit, isSingleSetting, active } = this.options;
    const types = this.entries.map((entry) => entry.get('type') as string);
    const saveLabel = onSubmit ? 'conference-tools-tooltip-connect' : 'save';
    const helpLabel = settingsTexts().t('troubleshooting');
    this.$el.html(template({ types, saveLabel, helpLabel, isSingle: isSingleSetting }));
    for (const type of types) this.renderSubview(type);
    const first = this.entries.find((entry) => entry.get('type') === active) ?? this.entries[0];
    if (first) this.showSection(first);
    return this;
  }

  @Event('click .js-cancel-btn')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  @Event('click .js-save-btn')
  async handleSubmit(event?: PopupEvent): Promise<void> {
    event?.preventDefault();
    if (this.isSaving) return;
    const { shown } = this;
    if (shown?.view.reading) {
      await shown.view.reading;
      if (this.shown !== shown) return;
    }
    const saving = shown?.view.save();
    this.options.onSubmit?.();
    if (shown && saving instanceof Promise && !(await this.isSaved(saving, shown))) return;
    const mustShowError =
      shown?.type === SETTINGS_SECTION_TYPE.MEDIA && this.errorText && !this.options.isSingleSetting;
    if (!mustShowError) this.remove();
  }

  @Event('click .js-troubleshooting')
  openTroubleshooting(): void {
    hostIpcHelpers.createMediaTroubleshootingWindow();
  }

  remove(options?: unknown): this {
    if (appStateManager.getCurrentContainer() === this.cid) appStateManager.setCurrentContainer(false);
    this.shown?.view.remove();
    this.shown = undefined;
    return super.remove(options);
  }

  /** Whoever has closed the dialog meanwhile, or gone to another section, is not called back. */
  private async isSaved(saving: Promise<boolean>, shown: Shown): Promise<boolean> {
    const field = document.activeElement as HTMLElement;
    this.showSaving(true);
    const attempts = [saving];
    const hasSucceeded = await sendForm({
      el: shown.view.el,
      title: this.$('.settings-popup__title').text(),
      send: async () => (await (attempts.pop() ?? shown.view.save())) !== false,
    });
    if (this.shown !== shown) return false;
    this.showSaving(false);
    takeFocus(field);
    // Some sections say themselves what is wrong.
    if (!hasSucceeded && !this.errorText) tellRefusal();
    return hasSucceeded === true;
  }

  private showSaving(isSaving: boolean): void {
    this.isSaving = isSaving;
    // What was typed now would be neither sent nor kept.
    this.$('.settings-list').prop('inert', isSaving);
    if (isSaving) takeFocus(this.el);
    setButtonDisabled(this.$('.js-save-btn'), isSaving);
    // What is on its way can't be taken back.
    this.$('.js-cancel-btn').text(localizationManager.get(isSaving ? 'close' : 'cancel'));
  }

  protected makesWay(): boolean {
    return !this.isTouched && !this.options.isSingleSetting;
  }

  private noteTouch({ target }: { target: EventTarget | null }): void {
    if (target instanceof Element && target.closest('.settings-list')) this.isTouched = true;
  }

  private async goToSection(entry: SettingsEntry): Promise<void> {
    if (!this.hasInput || (await mayLoseInput(this))) this.showSection(entry);
  }

  private showSection(entry: SettingsEntry): void {
    const { type, title, View: Section } = entry.attributes as Required<typeof entry.attributes>;
    const settings = injector.get('settings.model');
    if (this.shown) {
      this.shown.view.remove();
      settings.set({ [`visibility:${this.shown.type}`]: false });
    }
    for (const other of this.entries) other.set({ active: other === entry });
    this.$('.settings-popup__title').text(localizationManager.get(title));
    this.showError();
    this.isTouched = false;
    if (this.isSaving) this.showSaving(false);

    const view = new Section();
    this.shown = { type, view };
    if (this.options.isSingleSetting) this.listenTo(view, 'choice', this.showChoice);
    this.$('.settings-list').empty().scrollTop(0).append(view.el);
    view.render();
    settings.set({ [`visibility:${type}`]: true });
  }

  /** Where nothing can be chosen, nothing can be saved either: what is left is a note. A call can still be joined. */
  private showChoice(hasChoice: boolean): void {
    const isNote = !hasChoice && !this.options.onSubmit;
    this.$('.settings-popup').removeClass('settings-popup--awaited').toggleClass('settings-popup--note', isNote);
    this.$('.js-save-btn').prop('hidden', isNote);
    this.$('.js-cancel-btn')
      .toggleClass('button--secondary', !isNote)
      .toggleClass('button--primary', isNote)
      .text(localizationManager.get(isNote ? 'close' : 'cancel'));
  }

  private showError(text = ''): void {
    this.errorText = text;
    this.$('.settings-list__error-message').text(text);
    this.$('.settings-list__info-wrapper').prop('hidden', !text);
    // It helps with cameras and microphones.
    this.$('.js-troubleshooting').prop('hidden', this.shown?.type !== SETTINGS_SECTION_TYPE.MEDIA);
  }
}
