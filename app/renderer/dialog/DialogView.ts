/*
 * Puts together the screen of one open chat and keeps it in step with the user's rights there.
 * What lasts as long as the view is set up once in `initialize`: the message collection, the
 * listeners, the answers on the chats channel and the list of undos that `remove` works through.
 * Each render throws away the subviews, empties that collection and builds history, heading and
 * footer again around one shared `OpenChat`. A change of rights leads either to a full render,
 * when the reason for hiding the messages has changed, or to a new look at the footer alone.
 */
import { BaseView, View } from '../components/view';
import { DragAndDropManager } from '../composer';
import { queryClient } from '../connection/query';
import { UNTIL_ANSWERED } from '../connection/rest';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import {
  type Answering,
  APP_EVENTS,
  type ChatsChannel,
  channel,
  eventBus,
  MVC_GLOBAL_EVENT,
  type RequestName,
  SOCKET_IS_BACK,
} from '../core/bus';
import { CHAT_TYPES, MIN_SERVER_VERSION, USER_TYPES } from '../core/consts';
import { compareAvailabilityFeatures } from '../core/helpers';
import { createI18nModule, localizationManager } from '../core/i18n';
import { injector } from '../core/injector';
import { AudioPlaylist, ImageGalleryService, SoundPlayerStore } from '../media';
import { MessagesPinnedBanner, MessagesPinnedDrawer } from '../pins';
import { reactionsQueries } from '../reactions';
import { type ChatModel, learnReadingMark, targetChoice } from '../records/chats';
import { MessagesCollection } from '../records/messages';
import { DialogFooter } from './DialogFooter';
import template from './DialogView.hbs';
import { ChatHeadingView } from './heading';
import { HistoryView } from './history/HistoryView';
import type { OpenChat, SelectedMessages } from './OpenChat';
import { paintChatBackground } from './paintChatBackground';
import './DialogView.css';

const dialogTexts = createI18nModule({
  down: { ru: 'К последним сообщениям', en: 'Go to the latest messages' },
  mention: { ru: 'К упоминанию', en: 'Go to the mention' },
  'history-failed': { ru: 'Не удалось загрузить сообщения', en: 'The messages could not be loaded' },
  'try-again': { ru: 'Повторить', en: 'Try again' },
});

/**
 * The key of the text that stands in for the messages, or nothing when they may be seen. The order
 * decides between reasons: somebody still waiting for approval in a mobile-only chat is told about
 * the approval. `followRights` compares these keys to see whether a render is due.
 */
function reasonForNotice(chat: ChatModel): string | undefined {
  if (chat.isWaitingForJoinApprove()) return 'waiting-room-message';
  if (chat.get('room')?.mobileOnlyMessageAccess) return 'not-allowed-to-view-messages-from-mobile-only-chat-message';
  if (chat.hasGuestActionsForbidden()) return 'not-allowed-to-view-messages-from-chat-message';
}

const isJoinedGroup = (chat: ChatModel) => chat.get('chatType') === CHAT_TYPES.ROOM && !chat.isWaitingForJoinApprove();

/** The screen of one open chat. Its history, heading and footer are made anew by each render. */
@View({ className: 'dialog' })
export class DialogView extends BaseView<ChatModel, { selectedMessagesCollection: SelectedMessages }> {
  /**
   * Handed to the history and the footer alike, so both work on the same collection and selection.
   */
  declare private chat: OpenChat;
  /**
   * Absent while a notice is shown, and again after `remove`. Callers have to allow for both.
   */
  declare private history?: HistoryView;
  /**
   * Absent until the first render, which is how `followRights` knows that there is nothing to
   * bring up to date.
   */
  declare private footer?: DialogFooter;
  /** Why the messages are hidden, as of the last render. */
  declare private shownNotice?: string;
  /** Whether the composer was withheld, as of the last look at the rights. */
  declare private isShownReadOnly: boolean;
  /** What `remove` has to take back. */
  declare private undos: (() => void)[];

  initialize(): void {
    const { model: chatModel } = this;
    const collection = new MessagesCollection(null, { roomID: chatModel.roomID ?? '' });
    this.chat = { chatModel, collection, selectedMessagesCollection: this.options.selectedMessagesCollection };
    ImageGalleryService.init();
    // `hold` is called right here and gives back its own undo, while the other entries are merely
    // wrapped for later. The list has to exist before the calls to `answer` below, which add to
    // it.
    this.undos = [
      () => ImageGalleryService.destroy(),
      () => AudioPlaylist.destroy(),
      () => collection.releaseInSlices(),
      chatModel.hold(),
    ];

    this.listenTo(eventBus, {
      [APP_EVENTS.CLEAR_DIALOG]: this.handleDialogClear,
      // The event is sent for any chat, so others are passed over by their `roomID`.
      [APP_EVENTS.UPDATE_CHAT_VIEW]: (chat) => chat.roomID === chatModel.roomID && this.showRights(),
      [APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST]: this.showPanelState,
      // Without a history nobody else here would answer, so the asker hears at once that the
      // message was not reached. With one, this handler leaves the event alone.
      [MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID]: ({ onEnd }) => this.history || onEnd?.(false),
    });
    // `reasonForNotice` depends on both attributes, and the room's settings also decide whether
    // the chat is read-only.
    this.listenTo(chatModel, 'change:room change:waitingForJoinApprove', this.followRights);
    this.listenTo(injector.get('settings.model'), 'change:gui', this.paintBackground);
    // Nobody tells which members have come and gone while the line was down.
    this.listenTo(
      channel('socket-channel'),
      SOCKET_IS_BACK,
      () => isJoinedGroup(chatModel) && chatModel.reloadChatUsers(UNTIL_ANSWERED),
    );
    // The cover goes up in `startForwardContent`, but the choice may end elsewhere, by a target or
    // by a cancel, so it is lifted on the event.
    this.listenTo(targetChoice.events, 'end', () => this.coverMessages(false));
    this.answer(APP_EVENTS.LAST_MESSAGE, () => collection.getLastMessage());
    this.answer(APP_EVENTS.CHAT_COUNT_USERS, () => (chatModel.isRoomOrChannel() ? chatModel.getUsersCount() : 1));
    this.answer(APP_EVENTS.CHAT_GET_TYPE, () => chatModel.get('chatType'));
    if (compareAvailabilityFeatures(MIN_SERVER_VERSION.REACTIONS)) this.keepReactionsReady();
  }

  /**
   * May run many times in the life of a view. The old subviews go first, while their elements are
   * still in the page; then the template replaces the markup, and the new parts attach to the
   * elements it has made.
   */
  render(): this {
    const { chat } = this;
    const notice = reasonForNotice(this.model);
    const { t } = dialogTexts();
    this.removeSubviews();
    // The collection outlives the render, so the old messages have to go before the new history
    // fills it. It is done silently, so no listener reacts to a list that is about to be loaded
    // again.
    chat.collection.reset(undefined, { silent: true });
    this.shownNotice = notice;
    // It was meant for this chat, and would misdirect the next.
    if (notice) appStateManager.clearMessageToGo();
    this.el.innerHTML = template({
      canSeeMessages: !notice,
      dialogPopupMessage: notice && localizationManager.get(notice),
      downLabel: t('down'),
      mentionLabel: t('mention'),
      historyFailed: t('history-failed'),
      tryAgain: t('try-again'),
    });

    // The history takes over an element of the template, so the markup has to be in place. It is
    // set before the fetch below, which captures it to open it later.
    this.history = notice ? undefined : new HistoryView({ el: this.$('.dialog-chat-wrapper')[0], chat }).render();
    if (this.history) this.registerSubview('history', this.history);
    // The request leaves first: the rest is drawn while it is on its way.
    this.fetchUsersAndMessages();
    const heading = new ChatHeadingView({ model: this.model });
    this.registerSubview('heading', heading);
    this.$('.js-dialog-header').append(heading.render().el);
    // Not rendered here: `showRights` does that a few lines down, and so has to come after this
    // assignment.
    this.footer = new DialogFooter({ dialog: this.el, chat });
    this.registerSubview('footer', this.footer);
    if (!notice && compareAvailabilityFeatures(MIN_SERVER_VERSION.PIN_MESSAGE)) this.renderPins();
    this.showRights();
    this.showPanelState();
    this.paintBackground();
    DragAndDropManager.initHandler();
    return this;
  }

  /** The user is choosing where messages, or a contact, shall go. */
  startForwardContent(isContact: boolean): void {
    // For a contact and a guest the instructions are
    // `dialogs-template-contact-sharing-instructions-external`. The title has no variant for
    // guests.
    const key = `dialogs-template-${isContact ? 'contact-sharing' : 'message-forwarding'}`;
    const forGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL ? '-external' : '';
    this.$('#forward-popup .popup__title').text(localizationManager.get(key));
    this.$('#forward-popup .popup__message').text(localizationManager.get(`${key}-instructions${forGuest}`));
    this.coverMessages(true);
  }

  /**
   * The scroll position is read first, while the rows still have a layout. The undos run last,
   * when the subviews that use the collection and the gallery are gone. Taking them out of the
   * list means that a second call undoes nothing twice.
   */
  remove(): this {
    this.history?.setChatScrollPosition();
    DragAndDropManager.removeHandler();
    super.remove();
    this.history = undefined;
    for (const undo of this.undos.splice(0)) undo();
    return this;
  }

  private renderPins(): void {
    const holder = (name: string) => this.$(`.js-${name}`)[0] as HTMLElement;
    this.addComponentSubview('pinned-messages-drawer', {
      component: MessagesPinnedDrawer,
      props: { chat: this.model },
      container: holder('pinned-messages-drawer'),
    });
    this.addComponentSubview('pinned-messages-banner', {
      component: MessagesPinnedBanner,
      props: { chatModel: this.model },
      container: holder('pinned-messages-banner'),
    });
  }

  /**
   * With a changed notice everything is drawn anew. For example, a chat that turns mobile-only
   * goes from no reason to one, and back again later. If the notice is the same and just the right
   * to write has changed, the history stays and the footer alone follows.
   */
  private followRights(): void {
    if (!this.footer) return;
    const notice = reasonForNotice(this.model);
    if (notice !== this.shownNotice) {
      // Its clips are about to go, and cannot stop the player any more.
      if (notice) SoundPlayerStore.getState().stop();
      // The selection belongs to the caller and would survive the render, leaving messages
      // selected that are no longer shown. The choice of a target is called off for the same
      // reason.
      this.footer.endSelection();
      targetChoice.cancel();
      this.render();
    } else if (this.model.isReadOnlyChat() !== this.isShownReadOnly) {
      this.showRights();
    }
  }

  private handleDialogClear(): void {
    this.footer?.endSelection();
    this.history?.clear();
  }

  /** An older server gives a group's messages only after its members. */
  private fetchUsersAndMessages(): void {
    // Taken now, so that a late answer opens the history it was asked for and not one made by a
    // later render. Under a notice there is none, and a group's members are still loaded.
    const { history, model } = this;
    const isGroup = isJoinedGroup(model);
    const waitsForMembers =
      isGroup && !compareAvailabilityFeatures(MIN_SERVER_VERSION.INDEPENDENT_MESSAGE_LOADING_FROM_USERS);
    const readingMark = learnReadingMark(model);
    // When the reading mark has yet to be learnt, the history opens after it; when there is
    // nothing to wait for, it opens at once.
    const open = () => (readingMark ? void readingMark.then(() => history?.open()) : history?.open());
    if (!waitsForMembers) open();
    // A failed request for the members opens the history too, or the messages would never be asked
    // for.
    if (isGroup) model.reloadChatUsers(waitsForMembers ? { success: open, error: open } : undefined);
  }

  /**
   * Remembers what it has shown, which `followRights` compares with next time. Rendering the
   * footer again does not cost the user a text in progress: the footer keeps its composer as long
   * as the read-only state is the same.
   */
  private showRights(): void {
    this.isShownReadOnly = this.model.isReadOnlyChat();
    this.el.classList.toggle('dialog--avatar-not-visible', this.isShownReadOnly || this.model.isPrivateChat());
    this.footer?.render();
  }

  private showPanelState(): void {
    // If nobody answers the request, there is no panel and the class is taken off.
    const panel = channel('app-channel').request(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
    this.el.classList.toggle('dialog--full-screen', Boolean(panel?.get('closed')));
  }

  private paintBackground(): void {
    paintChatBackground(this.$('.dialog-chat-wrapper'));
  }

  /**
   * While covered, the history and the pinned banner are `inert`, so neither clicks nor the
   * keyboard can reach what lies under the cover.
   */
  private coverMessages(isCovered: boolean): void {
    this.$('.js-forward-cover').toggle(isCovered);
    this.$('.js-pinned-messages-banner, .dialog-chat').prop('inert', isCovered);
  }

  /**
   * Registers an answer together with its removal. Without that, the channel would go on answering
   * for a chat that has been closed and keep its model alive.
   */
  private answer<Name extends RequestName<ChatsChannel>>(name: Name, reply: Answering<ChatsChannel, Name>): void {
    channel('chats-channel').reply(name, reply);
    this.undos.push(() => channel('chats-channel').stopReplying(name, reply));
  }

  private keepReactionsReady(): void {
    void queryClient.prefetchQuery(reactionsQueries.getReactions());
    // Marks the reactions as out of date when the chat closes, without asking for them now. The
    // next chat that needs them can then fetch them afresh.
    this.undos.push(() => queryClient.invalidateQueries({ queryKey: [reactionsQueries.baseKey], refetchType: 'none' }));
  }
}
