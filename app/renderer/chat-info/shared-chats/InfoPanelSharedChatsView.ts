/*
 * Lists the shared chats page by page and keeps the list current. Here load fetches a page, the
 * add event appends its rows through addItem, and watchLastItem sets the observer on the last row,
 * whose appearance leads to loadNextPage and back to load. After an outage or a removed room,
 * readAgain fills a second collection behind the shown one and replaceBy swaps it in. This view
 * creates both collections and has to release them.
 */
import { isEqual } from 'underscore';
import { SafeMarkup } from '../../../ui/icon';
import { BaseView, View } from '../../components/view';
import type { RequestFailure } from '../../connection/rest';
import { pictureAvatar } from '../../contacts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus, SOCKET_IS_BACK } from '../../core/bus';
import { PAGE_NAMES } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { getChatTypeFromRoomID, navigateToChats } from '../../core/helpers';
import { createI18nModule } from '../../core/i18n';
import { log } from '../../core/logging';
import { Event } from '../../core/mvc';
import { router } from '../../core/navigation';
import { type AnyChat, ChatModel, findListedChat, searchResultsTranslations } from '../../records/chats';
import { listOfAnswer } from '../../records/living';
import { type SharedChatModel, UserSharedChatsCollection } from '../../records/users';
import sharedChatItemTemplate from './sharedChatItemTemplate.hbs';
import sharedChatsTemplate from './sharedChatsTemplate.hbs';
import './InfoPanelSharedChatsView.css';

/**
 * Time between the arrival of a page and the watching of its last row.
 */
const WATCH_DELAY_MS = 1000;

const listTexts = createI18nModule(searchResultsTranslations);

/** The calls have no place for what a search in the chat finds, so from there it opens in its own section. */
function selectChat(chat: ChatModel): void {
  if (router.showParams.currentPage === PAGE_NAMES.CALLS) {
    appStateManager.updateCurrentChat(chat);
    navigateToChats();
  } else {
    channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, chat);
  }
}

/** The groups and channels that the user shares with the partner of a private chat, a page at a time. */
@View({ className: 'info-panel-settings__media-wrapper' })
export class InfoPanelSharedChatsView extends BaseView<AnyChat> {
  declare private sharedChatsCollection: UserSharedChatsCollection;
  /** The same list, being read again. */
  declare private newerChats?: UserSharedChatsCollection;
  /**
   * Set by the latest answer: true once it was shorter than a page, after which loadNextPage asks
   * for nothing more.
   */
  declare private isReachedToEnd?: boolean;
  declare private loadItemsTimeOut?: number;
  declare private observer: IntersectionObserver;

  initialize(): void {
    this.sharedChatsCollection = this.createCollection();
    // Several entries can arrive together; the last one is the most recent.
    this.observer = new IntersectionObserver((entries) => entries.at(-1)?.isIntersecting && this.loadNextPage(), {
      threshold: 0.1,
    });
    this.listenTo(this.sharedChatsCollection, 'add', this.addItem);
    this.listenTo(eventBus, APP_EVENTS.DELETE_ROOM, this.removeItem);
    // Nobody tells what has changed during an outage.
    this.listenTo(channel('socket-channel'), SOCKET_IS_BACK, this.readAgain);
  }

  render(): this {
    this.$el.html(sharedChatsTemplate({ tryAgain: listTexts().t('try-again') }));
    this.load();
    return this;
  }

  @Event('click .js-open-shared-chat')
  openChat(event: JQuery.TriggeredEvent): void {
    const room = this.sharedChatsCollection.get(event.currentTarget.dataset.chatId)?.toJSON();
    if (!room?.roomID) return;
    const listed = findListedChat(room.roomID);
    if (listed) {
      selectChat(listed);
      return;
    }
    const chatType = Number(getChatTypeFromRoomID(room.roomID));
    // The fields of room are spread last, so they win over those of the same name above, and
    // roomID lands on the record itself.
    const copy = new ChatModel({
      chatId: room._id,
      chatType,
      isActive: false,
      userId: this.model.get('userId'),
      room,
      ...room,
    });
    // The list of shared chats knows neither members nor rights.
    copy.fetch();
    selectChat(copy);
    // This view's part in the copy ends here, so whoever goes on showing it needs a hold of its
    // own.
    copy.release();
  }

  remove(): this {
    // Timer and observer stop first, so neither can ask for another page from a collection that is
    // about to be released.
    clearTimeout(this.loadItemsTimeOut);
    this.observer.disconnect();
    super.remove();
    this.newerChats?.release();
    this.sharedChatsCollection.release();
    return this;
  }

  /** The first page, or the one that has failed. */
  @Event('click .js-retry')
  load(): void {
    // The page number stays as it is, so a retry asks for the same page again. With remove set to
    // false, the chats of earlier pages stay when the next ones come in.
    const chats = this.sharedChatsCollection;
    this.showState(true);
    chats.fetch({
      remove: false,
      direction: 'append',
      success: (_chats, answer) => {
        // With a size of 20, an answer of 13 ends the list. A full 20 leaves it open, and the end
        // shows with the next answer.
        this.isReachedToEnd = listOfAnswer(answer).length < chats.size;
        this.watchLastItem();
      },
      error: (_chats, failure: RequestFailure) =>
        log.debug(`Unable to load shared chats: ${failure.code}, time: ${dayjs().format('HH:mm:ss')}`),
      complete: () => this.showState(false),
    });
  }

  private createCollection(): UserSharedChatsCollection {
    return new UserSharedChatsCollection(null, { userId: this.model.get('chatId') ?? '' });
  }

  /** As far as it is loaded. The rows stay until all of it has come. */
  private readAgain(): void {
    // The page reached so far is the goal: if the list is at page 3, the new one reads on until
    // its own page is 3 or an answer falls short. Another call drops a reading that is still under
    // way and starts over. If a request fails, replaceBy is not reached and the shown rows stay.
    const { page } = this.sharedChatsCollection;
    this.newerChats?.release();
    const newer = this.createCollection();
    this.newerChats = newer;
    const readOn = (): unknown =>
      newer.fetch({
        remove: false,
        onLost: () => {},
        success: (_chats, answer) => {
          this.isReachedToEnd = listOfAnswer(answer).length < newer.size;
          if (this.isReachedToEnd || newer.page >= page) return this.replaceBy(newer);
          newer.incrementPage();
          return readOn();
        },
      });
    readOn();
  }

  /**
   * The new collection was filled without a listener for its rows, so the loop draws what it holds
   * and add covers what comes later. If both lists are equal, the rows are left untouched.
   */
  private replaceBy(newer: UserSharedChatsCollection): void {
    const old = this.sharedChatsCollection;
    this.newerChats = undefined;
    this.sharedChatsCollection = newer;
    this.stopListening(old);
    old.release();
    this.listenTo(newer, 'add', this.addItem);
    if (!isEqual(old.toJSON(), newer.toJSON())) {
      this.$('.js-shared-chats').empty();
      for (const chat of newer.models) this.addItem(chat);
    }
    this.showState(false);
    // The rows may be new elements, which the observer does not know yet.
    this.watchLastItem();
  }

  private loadNextPage(): void {
    // Raising the number while a page is still on its way would skip that page on a retry.
    if (this.isReachedToEnd || this.sharedChatsCollection.isFetching) return;
    this.sharedChatsCollection.incrementPage();
    this.load();
  }

  /**
   * An observer reports once as soon as it starts observing, so a last row that is already in
   * sight brings the next page without any scrolling. Clearing the timer and disconnecting first
   * leaves at most one row watched.
   */
  private watchLastItem(): void {
    clearTimeout(this.loadItemsTimeOut);
    this.observer.disconnect();
    this.loadItemsTimeOut = window.setTimeout(() => {
      for (const item of this.$('.media-groups__group').last()) this.observer.observe(item);
    }, WATCH_DELAY_MS);
  }

  private addItem(chat: SharedChatModel): void {
    const picture = new SafeMarkup(pictureAvatar(chat.get('avatar'), Boolean(chat.get('isReadOnly'))));
    this.$('.js-shared-chats').append(sharedChatItemTemplate({ ...chat.toJSON(), picture }));
  }

  private removeItem({ roomID }: { roomID?: string } = {}): void {
    const chat = roomID && this.sharedChatsCollection.findWhere({ roomID });
    if (!chat) return;
    this.sharedChatsCollection.remove(chat);
    this.$(`[data-roomId="${CSS.escape(roomID)}"]`).remove();
    // Passing isFetching keeps the loader while a page is on its way; otherwise the removal of the
    // last chat can bring up the empty notice at once.
    this.showState(this.sharedChatsCollection.isFetching);
    // The next page would begin one too late.
    this.readAgain();
  }

  /**
   * At most one of the three containers is visible. Loading hides the other two, and a missing
   * page outweighs an empty list: zero chats with a missing page show the failed container, not
   * the empty one.
   */
  private showState(isLoading: boolean): void {
    this.$('.js-loader-container').prop('hidden', !isLoading);
    const { length, hasMissingPage } = this.sharedChatsCollection;
    this.$('.js-failed-container').prop('hidden', isLoading || !hasMissingPage);
    this.$('.js-empty-container').prop('hidden', isLoading || hasMissingPage || length > 0);
  }
}
