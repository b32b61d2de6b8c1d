import $ from 'jquery';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, createEvents } from '../../core/bus';
import type { ChatModel } from '../../records/chats';
import { createRefusal } from '../createRefusal';
import type { ForwardedMessages, PageState } from '../pageState';
import { closeGlobalSearch, closeSearches } from './closeSearches';

const chats = channel('chats-channel');

/**
 * The two modes in which the user picks a chat: for forwarded messages, and for a shared contact.
 * The frame is blurred, and Escape spares the open chat, for exactly as long as one of them is on.
 */
export class TargetChoice {
  private readonly listener = createEvents();
  private alert?: { remove(): unknown };

  constructor(private readonly page: { state: PageState }) {
    this.listener.listenTo(chats, {
      [APP_EVENTS.MESSAGE_FORWARD_START]: (messages) => this.handleForwardStart(messages),
      [APP_EVENTS.MESSAGE_FORWARD_CANCEL]: () => this.handleForwardCancel(),
      [APP_EVENTS.MESSAGE_FORWARD_FINISH]: () => this.handleForwardCancel(),
      [APP_EVENTS.CONTACT_SHARE_START]: (contact) => this.handleContactShareStart(contact),
      [APP_EVENTS.CONTACT_SHARE_CANCEL]: () => this.handleContactShareCancel(),
      [APP_EVENTS.CONTACT_SHARE_FINISH]: () => this.handleContactShareCancel(),
    });
  }

  get isOn(): boolean {
    return Boolean(this.state.get('isForwarding') || this.state.get('isContactSharing'));
  }

  /** Ends the choice when the chat cannot be written into, and answers whether it did. */
  refuses(chat: ChatModel): boolean {
    // Without a composer there, the text that travels with a forward would be lost.
    if (!this.isOn || chat.canWrite()) return false;
    if (this.state.get('isForwarding')) {
      this.alert?.remove();
      this.alert = createRefusal('layout-forwarding-error').open();
      chats.trigger(APP_EVENTS.MESSAGE_FORWARD_FINISH);
    } else {
      chats.trigger(APP_EVENTS.CONTACT_SHARE_FINISH);
    }
    return true;
  }

  /** Before the open chat's composer goes. */
  takeDraftText(): void {
    if (this.isOn) this.state.set({ draftText: chats.request<string>(APP_EVENTS.MESSAGE_FORWARD_DRAFT_TEXT) });
  }

  /** To the composer of the chat that is open now. */
  handOver(): void {
    if (this.state.get('isForwarding')) this.handleForwarding();
    else if (this.state.get('isContactSharing')) this.handleContactSharing();
  }

  cancel(): void {
    if (this.state.get('isForwarding')) chats.trigger(APP_EVENTS.MESSAGE_FORWARD_CANCEL);
    if (this.state.get('isContactSharing')) chats.trigger(APP_EVENTS.CONTACT_SHARE_CANCEL);
  }

  release(): void {
    this.cancel();
    this.alert?.remove();
    this.listener.stopListening();
  }

  private get state(): PageState {
    return this.page.state;
  }

  private handleForwardStart(forwardMessages: ForwardedMessages): void {
    this.switchMode({ isForwarding: true, forwardMessages });
    this.takeDraftText();
  }

  private handleForwarding(): void {
    closeSearches(this.state);
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, this.state.pick('forwardMessages', 'draftText'));
    chats.trigger(APP_EVENTS.MESSAGE_FORWARD_FINISH);
  }

  private handleForwardCancel(): void {
    if (this.state.get('isForwarding')) this.switchMode({ isForwarding: false, forwardMessages: [] });
  }

  private handleContactShareStart(contactData: ChatModel): void {
    this.switchMode({ isContactSharing: true, contactData, draftText: '' });
  }

  private handleContactSharing(): void {
    closeGlobalSearch(this.state);
    chats.trigger(APP_EVENTS.CONTACT_SHARE_REQUEST, this.state.get('contactData'), this.state.get('draftText'));
    chats.trigger(APP_EVENTS.CONTACT_SHARE_FINISH);
  }

  private handleContactShareCancel(): void {
    if (this.state.get('isContactSharing')) this.switchMode({ isContactSharing: false, contactData: null });
  }

  private switchMode(changes: PageState['attributes']): void {
    this.state.set(changes);
    appStateManager.setCurrentContainer(this.isOn);
    $('.handle-blur').toggleClass('handle-blur--active', this.isOn).prop('inert', this.isOn);
  }
}
