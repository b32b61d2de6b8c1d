/*
 * Shows the actions for the messages selected in a chat and runs them. The shared collection of
 * selected messages drives the view: a change in it redraws the tools, and an empty one clears
 * them. While something is selected, the view also claims the Escape key and holds back reloads of
 * the page. Most actions hand the messages on and then cancel the selection, at once or when a
 * callback says so; copying first shows its outcome for a moment. A drop-down menu opens by click
 * or pointer and closes by a delayed timer, a click elsewhere, a move of the focus or Escape.
 */
import { ignoreEscape, moveFocusByKey, takeFocus } from '../../components/focus';
import { BaseView, claimKey, type KeyClaim, View } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { copyToClipBoard } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import {
  downloadMessageFiles,
  goToSourceMessage,
  lendAsCollection,
  MessagePinModalStore,
  MessageUnpinModalStore,
  requestEdit,
  requestForward,
  requestReply,
} from '../../message-actions';
import type { ChatModel } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import type { SelectedMessages } from '../OpenChat';
import template from './MessageToolsView.hbs';
import { offeredTools } from './offeredTools';
import { cancelSelection } from './selection';
import { selectionText } from './selectionText';
import './MessageToolsView.css';

/**
 * How long the outcome of a copy is shown before the selection ends.
 */
const OUTCOME_MS = 1000;
/** Time for the pointer to cross from the button to its menu. */
const MENU_GRACE_MS = 500;

/** The actions on the selected messages. It stands in for the composer while there are any. */
@View({
  tagName: 'ul',
  className: 'message-tools',
  events: {
    'click .js-cancel': 'cancelSelection',
    'click .js-delete': 'deleteSelection',
    'click .js-forward': 'forwardSelection',
    'click .js-edit': 'editMessage',
    'click .js-reply': 'replyMessage',
    'click .js-copy': 'copyMessage',
    'click .js-personal-chat': 'personalChat',
    'click .js-download': 'onDownload',
    'click .js-go-to-message': 'onGoToMessage',
    'click .js-pin-message': 'onPinMessage',
    'click .js-unpin-message': 'onUnpinMessage',
    'click .js-view': 'openDropMenu',
    'mouseenter .message-tools__more': 'openAtMovement',
    'mouseleave .message-tools__more': 'closeDropMenuSoon',
    'keydown .message-tools__more': 'walkDropMenu',
    'focusout .message-tools__more': 'leaveDropMenu',
  },
})
export class MessageToolsView extends BaseView<undefined, { chat: ChatModel; isReadOnly: boolean }> {
  /**
   * With `declare` no field is created, so what initialize() stores while the base constructor
   * runs cannot be reset to undefined afterwards.
   */
  declare collection: SelectedMessages;
  /**
   * Set while this view holds the Escape key, undefined otherwise.
   */
  declare private escape?: KeyClaim;
  declare private holdReload: (isNeeded: boolean) => void;
  declare private tooltipMessage?: string;
  declare private outcomeTimer?: number;
  declare private menuTimer?: number;
  /**
   * Aborted in remove(). It takes the document listener away and tells a copy still in progress
   * that the view is gone.
   */
  declare private lifetime: AbortController;

  initialize(): void {
    this.lifetime = new AbortController();
    this.holdReload = pageReload.createHold();
    this.listenTo(this.collection, 'update reset', () => {
      // A selection that the user has changed since the copy is a new one, and must not end with the old.
      clearTimeout(this.outcomeTimer);
      this.tooltipMessage = undefined;
      this.render();
    });
    this.listenTo(this.options.chat, 'change:room.safeChat', this.render);
    // Listens on the document, since clicks outside the view never reach its own events. A click
    // within the button and its menu is left to their handlers.
    const closeDropMenu = ({ target }: MouseEvent) =>
      (target instanceof Element && target.closest('.message-tools__more')) || this.showDropMenu(false);
    document.addEventListener('click', closeDropMenu, { signal: this.lifetime.signal });
  }

  render(): this {
    const { chat, isReadOnly } = this.options;
    const { models, length: count } = this.collection;
    if (count === 0) {
      // Only when a selection ends with the key still claimed. A first render with nothing
      // selected, or a claim already given up through leaveEscape(), skips this. With messages
      // selected, `??=` claims the key once, and going from two messages to three keeps the same
      // claim.
      if (this.escape) ignoreEscape();
      this.leaveEscape();
    } else this.escape ??= claimKey('escape', 'messageTools', () => this.handleEscape());
    this.holdReload(count > 0);
    const { tooltipMessage } = this;
    this.el.innerHTML = count ? template({ count, tooltipMessage, ...offeredTools(models, chat, isReadOnly) }) : '';
    return this;
  }

  /** Until the next change of the selection: during a forward the key cancels that. */
  leaveEscape(): void {
    // May be called repeatedly: without a claim it does nothing. The next render with messages
    // selected claims the key again.
    this.escape?.release();
    this.escape = undefined;
  }

  cancelSelection(): void {
    cancelSelection(this.collection);
  }

  deleteSelection(): void {
    const callback = () => this.cancelSelection();
    // Works on a copy of the list, so a change of the selection does not alter what is to be
    // deleted. The selection stays until the callback is called.
    lendAsCollection([...this.collection.models], (collection) =>
      channel('chats-channel').trigger(APP_EVENTS.DELETE_MESSAGES_SELECTION, { collection, callback }),
    );
  }

  forwardSelection(): void {
    // The selection is not cancelled here.
    requestForward([...this.collection.models]);
  }

  // The selection ends first: the composer cannot take the focus while it is hidden.

  editMessage(): void {
    requestEdit(this.takeFirst());
  }

  replyMessage(): void {
    requestReply(this.takeFirst());
  }

  personalChat(): void {
    // The live collection is handed over, so the cancelling must come after the trigger, or the
    // handlers would find it empty.
    eventBus.trigger(APP_EVENTS.MESSAGE_SEND_PERSONAL_CHAT, this.collection);
    this.cancelSelection();
  }

  onDownload(): void {
    downloadMessageFiles(this.collection.models);
    this.cancelSelection();
  }

  onGoToMessage(): void {
    goToSourceMessage(this.collection.first());
  }

  onPinMessage(): void {
    const { _id: id = '', created = 0 } = this.collection.first().attributes;
    // The selection ends through the callback alone; until it is called, the message stays
    // selected.
    MessagePinModalStore.getState().open({ id, created }, () => this.cancelSelection());
  }

  onUnpinMessage(): void {
    const { _id: id = '', pinnedForAll } = this.collection.first().attributes;
    MessageUnpinModalStore.getState().open({ id, isPinnedForAll: Boolean(pinnedForAll) }, () => this.cancelSelection());
  }

  async copyMessage(): Promise<void> {
    // A copy again, as the user can change the selection while the text is being put together.
    const text = await selectionText([...this.collection.models]);
    // An empty text counts as not copied and gives the same message as a failed copy.
    const isCopied = text !== '' && tryToCopy(text);
    // During the wait the view may have been removed or the selection ended. Going on would start
    // a timer that nobody clears, or one that could end a later selection.
    if (this.lifetime.signal.aborted || this.collection.length === 0) return;
    this.tooltipMessage = localizationManager.get(isCopied ? 'message-tools-copied' : 'message-tools-not-copied');
    this.render();
    // A second copy within the second starts the time anew, instead of being cut short by the
    // first timer.
    clearTimeout(this.outcomeTimer);
    this.outcomeTimer = window.setTimeout(() => this.cancelSelection(), OUTCOME_MS);
  }

  openDropMenu(): void {
    this.showDropMenu(true);
  }

  /** The tools come to lie under a pointer that rests, and nobody has asked for the menu then. */
  openAtMovement({ currentTarget }: JQuery.TriggeredEvent): void {
    // A pointer that comes back within the grace time keeps the menu open.
    clearTimeout(this.menuTimer);
    currentTarget.addEventListener('mousemove', () => this.openDropMenu(), { once: true });
  }

  closeDropMenuSoon(): void {
    this.menuTimer = window.setTimeout(() => this.showDropMenu(false), MENU_GRACE_MS);
  }

  walkDropMenu(event: JQuery.TriggeredEvent): void {
    // The selector finds nothing while the menu is hidden, and the keys then keep their usual
    // effect.
    const items = this.$('.message-tools__drop-menu:not([hidden]) button').get();
    if (items.length > 0) moveFocusByKey(event as unknown as KeyboardEvent, items, 'vertical');
  }

  leaveDropMenu({ currentTarget, relatedTarget }: JQuery.FocusOutEvent): void {
    // Without a related target the focus has gone to no other element, as when the window loses
    // it, and the menu stays open.
    if (relatedTarget && !currentTarget.contains(relatedTarget)) this.showDropMenu(false);
  }

  remove(): this {
    this.lifetime.abort();
    this.leaveEscape();
    this.holdReload(false);
    // A timer left running would cancel the selection after this view is gone.
    clearTimeout(this.outcomeTimer);
    clearTimeout(this.menuTimer);
    return super.remove();
  }

  /** An open menu takes the key first. */
  private handleEscape(): void {
    if (this.$('.message-tools__drop-menu').is('[hidden]')) {
      this.cancelSelection();
      return;
    }
    // Keeps the key for the next press: with the menu open, the first Escape closes it and the
    // second ends the selection.
    this.escape?.renew();
    this.showDropMenu(false);
    // The focus may be on an item that has just been hidden, so it goes back to the button that
    // opens the menu.
    takeFocus(this.$('.js-view')[0]);
  }

  private takeFirst(): MessageModel {
    // Read before the cancelling, which empties the collection.
    const message = this.collection.first();
    this.cancelSelection();
    return message;
  }

  private showDropMenu(isShown: boolean): void {
    // Showing or hiding the menu settles the matter, so a close still waiting from an earlier move
    // of the pointer is dropped.
    clearTimeout(this.menuTimer);
    this.$('.message-tools__drop-menu').prop('hidden', !isShown);
    this.$('.js-view').attr('aria-expanded', String(isShown));
  }
}

function tryToCopy(text: string): boolean {
  try {
    copyToClipBoard(text);
    return true;
  } catch (error) {
    // A failure is logged and answered with false, so that copyMessage() can tell the user instead
    // of breaking off.
    log.error('The selection could not be copied', error);
    return false;
  }
}
