import { noop } from 'underscore';
import { isField, takeFocus } from '../../components/focus';
import { BaseView, claimKey } from '../../components/view';
import { callPhoneNumber } from '../../contacts';
import { appStateManager } from '../../core/app-state';
import { channel } from '../../core/bus';
import { SEARCH_TYPE } from '../../core/consts';
import { type DictionaryKey, localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { CLIENT_MESSAGE } from '../../notifications';
import { getCallManager } from '../../records/calls';
import { GlobalSearchModel, openChatWithUser } from '../../records/chats';
import type { UserFields } from '../../records/users';
import { dialerTexts } from './dialerTexts';
import template from './phoneDialerTemplate.hbs';
import { MAX_NUMBER_LENGTH, movedCaret, readNumber, shownNumber } from './typedNumber';
import './PhoneDialerView.css';

const LONG_PRESS_MS = 700;
const LOOKUP_DELAY_MS = 100;
const ESCAPE_EVENT = 'phoneDialer';
const CALL_EVENTS = 'update change:active change:status conference_reject';

function secondLine(key: string): string {
  if (key === '0') return '+';
  return /[2-9]/.test(key) ? localizationManager.get(`dialer-${key}-symbols` as DictionaryKey) : '';
}

const keypad = () => [...'123456789*0#'].map((main) => ({ main, second: secondLine(main), isLong: main === '0' }));

/** The telephone keypad in the header. It knows the colleague whose number is typed. */
export class PhoneDialerView extends BaseView<undefined> {
  declare private isOpened: boolean;
  declare private number: string;
  declare private contact?: UserFields;
  declare private search?: GlobalSearchModel;
  declare private lookupTimer?: number;
  declare private pressedAt?: number;
  /** Ends all that listens outside the panel while it is open. */
  declare private stopWatching?: () => void;

  initialize(): void {
    this.isOpened = false;
    this.number = '';
    this.listenTo(appStateManager.state, 'change:featuresInfo', this.update);
    const conferences = getCallManager().conferenceCollection;
    // The call manager may count itself free only after its conference has told of the end.
    this.listenTo(conferences, CALL_EVENTS, () => queueMicrotask(() => this.update()));
    // What is typed next answers the notification, also while no field can take it.
    this.listenTo(channel('sw-channel'), CLIENT_MESSAGE, () => this.closePhoneDialer());
  }

  render(): this {
    this.$el.html(template({ keys: keypad(), label: dialerTexts().t('dialer') }));
    this.update();
    return this;
  }

  @Event('click .js-dialer')
  togglePhoneDialer(): void {
    if (this.isOpened) this.closePhoneDialer();
    else if (this.canCall) this.open();
  }

  @Event('input .dialer__field')
  handleInputChange(): void {
    const { value: text, selectionStart } = this.field;
    const number = readNumber(text);
    this.setNumber(number);
    this.focusField(movedCaret(text, selectionStart ?? text.length, this.field.value));
  }

  /** By the events' own times: a busy page hears of the release late, and a 0 would become a plus. */
  @Event('mousedown .js-long-press')
  handleLongPress({ timeStamp }: JQuery.MouseDownEvent): void {
    this.pressedAt = timeStamp;
  }

  @Event('click .js-dialer-button')
  handleDialerButton({ currentTarget: key, timeStamp, originalEvent }: JQuery.ClickEvent): void {
    const isLongPress = key.matches('.js-long-press') && timeStamp - (this.pressedAt ?? timeStamp) >= LONG_PRESS_MS;
    this.pressedAt = undefined;
    if (this.number.length < MAX_NUMBER_LENGTH) this.setNumber(this.number + (isLongPress ? '+' : key.dataset.key));
    this.focusAfterClick(originalEvent);
  }

  @Event('click .js-dialer-backspace')
  handleDialerBackspace({ originalEvent }: JQuery.ClickEvent): void {
    this.setNumber(this.number.slice(0, -1));
    this.focusAfterClick(originalEvent);
  }

  @Event('click .js-dialer-remove')
  handleDialerRemove(): void {
    this.setNumber('');
    this.focusField();
  }

  @Event('click .js-btn-audiocall')
  handleAudioCall(): void {
    if (!this.dialledNumber || !this.canCall) return;
    callPhoneNumber(this.number);
    this.closeEmpty();
  }

  @Event('click .js-open-chat')
  handleOpenChat(): void {
    if (!this.contact) return;
    openChatWithUser(this.contact);
    this.closeEmpty();
  }

  remove(options?: unknown): this {
    this.stopWatching?.();
    this.stopLookup();
    return super.remove(options);
  }

  private get field(): HTMLInputElement {
    return this.$('.dialer__field')[0] as HTMLInputElement;
  }

  private get dialledNumber(): string {
    return this.number.replace(/\D/g, '');
  }

  private get canCall(): boolean {
    return appStateManager.hasTelephony() && !getCallManager().isCalling;
  }

  private open(): void {
    const listening = new AbortController();
    const { signal } = listening;
    const claim = claimKey('escape', ESCAPE_EVENT, () => this.closePhoneDialer());
    const closeOutside = ({ target }: MouseEvent) => {
      if (!(target instanceof Element && target.closest('.dialer-inside'))) this.closePhoneDialer();
    };
    document.addEventListener('keydown', (event) => this.handlePressedKey(event), { signal });
    document.addEventListener('click', closeOutside, { signal });
    document.addEventListener('contextmenu', closeOutside, { signal });
    this.stopWatching = () => {
      listening.abort();
      claim.release();
    };
    this.isOpened = true;
    this.update();
    this.focusField();
  }

  /** The number stays for the next time. */
  private closePhoneDialer(): void {
    this.stopWatching?.();
    this.stopWatching = undefined;
    this.isOpened = false;
    this.update();
  }

  private closeEmpty(): void {
    this.setNumber('');
    this.closePhoneDialer();
  }

  private handlePressedKey(event: KeyboardEvent): void {
    const target = event.target as Element;
    // Enter on a key of the pad presses that key, and in another field it is meant for what is written there.
    if (event.key !== 'Enter' || target.closest('button') || (isField(target) && target !== this.field)) return;
    event.preventDefault();
    this.handleAudioCall();
  }

  private setNumber(number: string): void {
    this.number = number;
    if (this.contact && !this.isOwnNumberOf(this.contact)) this.contact = undefined;
    this.update();
    this.stopLookup();
    if (this.dialledNumber) this.lookupTimer = window.setTimeout(() => this.lookUp(), LOOKUP_DELAY_MS);
  }

  private lookUp(): void {
    const search = new GlobalSearchModel({ searchType: SEARCH_TYPE.USERS });
    this.search = search;
    search.fetch({ searchStr: this.number, success: () => this.renderFoundContact(search), onLost: noop });
  }

  private renderFoundContact({ users }: GlobalSearchModel): void {
    this.contact = users.map(({ attributes }) => attributes).find((user) => this.isOwnNumberOf(user));
    this.update();
  }

  private stopLookup(): void {
    clearTimeout(this.lookupTimer);
    this.search?.release();
    this.search = undefined;
  }

  private isOwnNumberOf({ sip }: UserFields): boolean {
    return Boolean(sip?.some(({ shortPhone }) => shortPhone === this.dialledNumber));
  }

  private update(): void {
    const { isOpened, number, contact, canCall } = this;
    this.$('.js-dialer')
      .toggleClass('header-dialer__button--disabled', !canCall)
      .toggleClass('header-dialer__button--active', isOpened)
      .attr({ 'aria-disabled': String(!canCall), 'aria-expanded': String(isOpened) });
    this.$('.dialer').prop('hidden', !isOpened);
    const shown = shownNumber(number);
    if (this.field && this.field.value !== shown) this.field.value = shown;
    this.$('.js-dialer-remove').prop('hidden', !number);
    const name = contact?.name ?? '';
    this.$('.dialer__user-name').text(name).attr('data-melbo-title', name);
    this.$('.js-open-chat').toggleClass('dialer__chat--active', Boolean(contact));
  }

  /** Whoever works the pad by keyboard stays on it. In a low window it stays scrolled to the keys that the mouse is on. */
  private focusAfterClick(event?: MouseEvent): void {
    if (event?.detail) this.focusField(undefined, { preventScroll: true });
  }

  private focusField(caret = this.field.value.length, look?: FocusOptions): void {
    takeFocus(this.field, look);
    this.field.setSelectionRange(caret, caret);
  }
}
