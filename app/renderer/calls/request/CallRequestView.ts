import { IpcConferenceEvent } from '../../../shared/channels/names';
import type { ConferenceModel } from '../../call-engine';
import { isField, trapFocus } from '../../components/focus';
import { BaseView, claimKey } from '../../components/view';
import { pictureAvatar } from '../../contacts';
import { channel } from '../../core/bus';
import { CALL_DIRECTIONS, CALL_MEDIA_TYPES } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { hostIpc, listenToHost } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { Event } from '../../core/mvc';
import { CLIENT_ACTION, CLIENT_MESSAGE, type ClientMessage } from '../../notifications';
import template from './callRequestTemplate.hbs';
import './CallRequestView.css';

const SLIDE_OUT_MS = 500;
/** A busy desktop may take seconds for a window. */
const HOST_WINDOW_LIMIT_MS = 8000;

/** The panel covers the dialog that it would answer. Whoever writes there goes on. */
const isPressUnseen = ({ key, target }: KeyboardEvent) =>
  [' ', 'Enter'].includes(key) &&
  !isField(document.activeElement) &&
  (target as Element).closest('[aria-modal]') !== null;

/**
 * Lives while a call rings: the panel of an outgoing call, or the page's end of the host's call-request window. An incoming
 * call has the panel too when the host can't show it, or no longer does.
 * Raises "answer" when the user takes the call, and "remove" at its end, whoever brings that about.
 * Without `@View`, whose `close` would hide the one below.
 */
export class CallRequestView extends BaseView<ConferenceModel, { onClose?(): void }> {
  declare private endings: (() => void)[];
  /** Take the keyboard from the panel. */
  declare private panelEndings: (() => void)[];
  declare private isRinging: boolean;
  declare private isRemoved: boolean;
  /** By the user or the others, wherever it was taken. */
  declare private isAnswered: boolean;

  initialize(): void {
    this.$el.addClass('calls-modal ui-backdrop');
    this.isRinging = false;
    this.isRemoved = false;
    this.isAnswered = false;
    // An answer to the call before may still have been on its way.
    const hear = (answer: 'answerVoice' | 'discard', act: () => unknown) =>
      listenToHost(IpcConferenceEvent[answer], (_, confId) => void (confId === this.model.id && act()));
    this.endings = [hear('answerVoice', () => this.startIncomingAudioCall()), hear('discard', () => this.close())];
    this.panelEndings = [];
    this.listenTo(this.model, 'change:usersCount', this.changeUsersCount);
    this.listenTo(this.model, 'destroy', () => this.remove());
    this.listenTo(this.model, 'answered', () => {
      this.isAnswered = true;
      // Its window would offer to decline what is taken.
      hostIpc.send(IpcConferenceEvent.endCall, 'true');
    });
    this.listenTo(channel('sw-channel'), CLIENT_MESSAGE, ({ action }: ClientMessage) => {
      if (action === CLIENT_ACTION.CALL_CANCEL) this.close();
    });
  }

  render(): this {
    this.debug('Render');
    // First: whatever rings can also be taken.
    if (this.model.isIncoming()) this.showInHost();
    else this.showPanel();
    this.isRinging = true;
    injector.get('sound.manager').startRingtone();
    return this;
  }

  prepareData() {
    const text = (key: string) => localizationManager.get(key);
    return {
      ...this.model.toJSON(),
      name: this.shownName,
      CALL_DIRECTIONS,
      CALL_MEDIA_TYPES,
      private: this.model.isPrivate(),
      picture: pictureAvatar(this.model.get('avatar'), false),
      ...(this.model.isIncoming()
        ? {
            state: text('incoming-call'),
            answer: text('call-notification-answer'),
            finish: text('call-notification-reject'),
          }
        : { state: text('chat-item-call'), finish: text('conference-tools-tooltip-end-call') }),
    };
  }

  changeUsersCount(): void {
    this.$('.js-users-count').text(this.participantsText);
  }

  @Event('click .js-start-audio-call')
  startIncomingAudioCall(): void {
    // The call connects beneath.
    this.hidePanel();
    this.stopRinging();
    this.model.answer();
    this.trigger('answer', this);
  }

  /** Declines or cancels the call. One that is answered already is left, which is its owner's matter. */
  @Event('click .js-finish-call')
  close(): this {
    if (this.isRemoved) return this;
    this.debug('Close');
    if (!this.isAnswered) {
      if (this.model.isIncoming()) this.model.reject();
      else this.model.cancel();
    }
    this.options.onClose?.();
    return this.remove();
  }

  remove(): this {
    if (this.isRemoved) return this;
    this.isRemoved = true;
    this.debug('Remove');
    hostIpc.send(IpcConferenceEvent.endCall, 'true');
    for (const end of [...this.endings.splice(0), ...this.panelEndings.splice(0)]) end();
    this.stopRinging();
    return super.remove();
  }

  /** The panel slides out, and takes no clicks meanwhile. */
  protected _removeElement(): void {
    this.$el
      .addClass('calls-modal--leaving')
      .animate({ bottom: -(this.$el.height() ?? 0) }, SLIDE_OUT_MS, () => this.el.remove());
  }

  /** A person whose name shows nothing still is somebody. */
  private get shownName(): string {
    return this.model.get('name') || (this.model.isPrivate() ? localizationManager.get('unknown-user') : '');
  }

  private get participantsText(): string {
    const count = this.model.get('usersCount');
    return count ? `${count} ${localizationManager.getPluralisation('participant-plural', count)}` : '';
  }

  private showInHost(): void {
    const replace = () => {
      if (!this.isRinging) return;
      log.warn('The host does not show the incoming call: the page does');
      this.showPanel();
    };
    const timer = setTimeout(replace, HOST_WINDOW_LIMIT_MS);
    const stopHearing = listenToHost(IpcConferenceEvent.requestShown, (isShown) => {
      clearTimeout(timer);
      if (isShown) this.hidePanel();
      else replace();
    });
    this.endings.push(stopHearing, () => clearTimeout(timer));
    const { avatar, mediaType } = this.model.attributes;
    hostIpc.send(IpcConferenceEvent.startCall, {
      confId: this.model.id,
      confName: this.shownName,
      confAvatar: avatar,
      // The host refuses the whole message when this is a number.
      confType: mediaType?.toString(),
      confIsPrivate: this.model.isPrivate(),
      confUsersCount: this.participantsText,
      confIsIncoming: true,
    });
  }

  private showPanel(): void {
    this.$el
      .attr({ role: 'dialog', 'aria-label': this.shownName })
      .html(template(this.prepareData()))
      .appendTo(document.body);
    this.changeUsersCount();
    for (const end of this.panelEndings.splice(0)) end();
    // Neither ends the call by a slip, nor closes the chat beneath.
    const claim = claimKey('escape', 'callRequest', () => claim.renew());
    this.panelEndings = [this.waitForTab(), claim.release];
  }

  /** It opens while the user may be writing, and they go on: only Tab leads into it. */
  private waitForTab(): () => void {
    let end = () => document.removeEventListener('keydown', followKey, true);
    const followKey = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' && !isPressUnseen(event)) return;
      event.preventDefault();
      event.stopPropagation();
      if (event.key !== 'Tab') return;
      end();
      end = trapFocus(this.el);
    };
    document.addEventListener('keydown', followKey, true);
    return () => end();
  }

  private hidePanel(): void {
    for (const end of this.panelEndings.splice(0)) end();
    this.$el.detach();
  }

  /** The call manager lets other sounds follow the ringtone, which a second stop would silence. */
  private stopRinging(): void {
    if (this.isRinging) injector.get('sound.manager').stopRingtone();
    this.isRinging = false;
  }

  private debug(action: string): void {
    log.debug(`${action} the call request view, time: ${dayjs().format('HH:mm:ss')}`);
  }
}
