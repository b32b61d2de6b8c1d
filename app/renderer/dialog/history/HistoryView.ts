import { BaseView, View } from '../../components/view';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import type { JumpRequest } from '../../message-actions';
import { PinTracking } from '../../pins';
import { refreshChat } from '../../records/chats';
import {
  type Deletion,
  deletedId,
  type HistoryRow,
  isLocalCopy,
  isOwnReading,
  MESSAGE_DIRECTION,
  type MessageAttributes,
  type ReadNotice,
} from '../../records/messages';
import { drawPiece } from '../blocks/drawPiece';
import { StickyAvatars } from '../blocks/StickyAvatars';
import type { OpenChat } from '../OpenChat';
import { DateChip } from '../reading/DateChip';
import { ReadMarks } from '../reading/ReadMarks';
import { ScrollButtons } from '../reading/ScrollButtons';
import { UnreadMentions } from '../reading/UnreadMentions';
import { HistoryWindow } from '../scrolling/HistoryWindow';
import { isHistoryRow } from '../scrolling/places';
import { ScrollPosition } from '../scrolling/ScrollPosition';
import { leaveRow, walkRowsByKey } from '../scrolling/walkRowsByKey';
import { tintScrollbarLane } from '../selection/selection';
import { Highlight } from './Highlight';
import { Jumps } from './Jumps';
import { LiveMessages } from './LiveMessages';
import { LoadingSigns } from './LoadingSigns';
import { idOfMessage, keepPlace, landingGoal, openingAnchor, recordOf, type Target, takeTarget } from './landing';
import { NextPages } from './NextPages';
import { OutageCheck } from './OutageCheck';
import { Pager } from './Pager';
import { tellIfGone } from './tellIfGone';
import { WayBack } from './WayBack';
import { nextStopDown } from './wayDown';

/** The history of a chat that the user may read: it joins the bus and the user's clicks to the pieces that do the work. */
@View({
  events: {
    'click .js-scroll-down-btn': 'handleScrollDownClick',
    'click .dialog-scroll-down-button--reference': 'scrollToMention',
  },
})
export class HistoryView extends BaseView<undefined, { chat: OpenChat }> {
  declare private chat: OpenChat;
  declare private list: HTMLElement;
  declare private rows: HistoryWindow;
  declare private position: ScrollPosition;
  declare private pager: Pager;
  declare private jumps: Jumps;
  declare private nextPages: NextPages;
  declare private wayBack: WayBack;
  declare private live: LiveMessages;
  declare private outageCheck: OutageCheck;
  declare private readMarks: ReadMarks;
  declare private mentions: UnreadMentions;
  declare private buttons: ScrollButtons;
  declare private dateChip: DateChip;
  declare private avatars: StickyAvatars;
  declare private highlight: Highlight;
  declare private signs: LoadingSigns;
  declare private pinTracking: PinTracking;
  /** Until the first page has come. */
  declare private opening?: { target?: Target };
  /** The chat's last message may be a local copy, which the server cannot be asked for. */
  declare private newestId?: string;
  /** The way to the newest message has ended where the line did. */
  declare private isHeldUp?: boolean;
  declare private lifetime: AbortController;

  initialize(): void {
    const { chat } = this.options;
    const { chatModel, collection } = chat;
    const content = this.$('.dialog-chat__days')[0] as HTMLElement;
    this.chat = chat;
    this.lifetime = new AbortController();
    this.list = this.$('.dialog-chat')[0] as HTMLElement;
    this.rows = new HistoryWindow(
      content,
      collection,
      (piece) => drawPiece(piece, chat),
      (piece) => {
        leaveRow(this.list, piece.id);
        this.position.redrawSoon();
      },
    );
    this.position = new ScrollPosition({
      list: this.list,
      content,
      rows: this.rows,
      endsAtNewest: () => this.pager.endsAtNewest,
      onSettled: (wasScrolled) => {
        this.handleSight(wasScrolled);
        this.avatars.follow(this.position);
      },
    });
    this.pager = new Pager(
      chat,
      () => this.handlePage(),
      () => this.handleFailedPage(),
      () => (this.pager.hasStarted ? this.goOn() : this.open()),
    );
    this.jumps = new Jumps(chat, this.pager, this.position, () => this.handleSight());
    this.signs = new LoadingSigns(this.el, () => this.open(), this.lifetime.signal);
    this.nextPages = new NextPages(collection, this.pager, this.position, this.jumps, this.signs);
    this.wayBack = new WayBack(chat);
    this.live = new LiveMessages(collection);
    this.outageCheck = new OutageCheck(collection, () => this.position.redraw());
    this.readMarks = new ReadMarks(this.chat);
    this.mentions = new UnreadMentions(chatModel, this.readMarks, () => this.handleSight());
    this.buttons = new ScrollButtons(this.el);
    this.dateChip = new DateChip(this.$('.chat-block__day--pin')[0] as HTMLElement);
    this.avatars = new StickyAvatars();
    this.highlight = new Highlight(this.el, (id) => this.list.querySelector(`#${CSS.escape(id)}`));
    this.pinTracking = new PinTracking(collection.roomID);
    this.subscribe();
  }

  render(): this {
    this.noteLastMessage();
    this.buttons.showCounts(this.chat.chatModel);
    this.mentions.fetch();
    // At once: should the first page have to wait, the next chat would take the target for its own.
    this.opening = { target: takeTarget(this.chat.chatModel) };
    this.signs.wait();
    return this;
  }

  /** Asks for the first page. */
  open(): void {
    if (this.lifetime.signal.aborted || this.jumps.isUnderWay || this.pager.hasStarted) return;
    this.signs.wait();
    this.opening ??= { target: takeTarget(this.chat.chatModel) };
    void this.pager.first(openingAnchor(this.chat.chatModel, this.opening.target));
  }

  /** Nothing is loaded again before the user asks for it. */
  clear(): void {
    this.jumps.cancel();
    this.outageCheck.stop();
    this.pager.clear();
    this.opening = {};
    this.signs.stop();
    this.position.redraw();
  }

  async scrollToBottom(): Promise<void> {
    if (this.opening) this.opening = {};
    const hasArrived = await this.jumps.toNewest(this.newestId);
    this.isHeldUp = !hasArrived && this.pager.isStalled;
    // What an outage has kept back comes below them.
    if (hasArrived && !this.pager.takesLiveMessages) this.wayBack.note();
    if (!hasArrived || !attention.isReading) return;
    this.readMarks.readAll(this.newestId);
  }

  goToMessageById({ messageId: id, needToHighlight, onEnd, options }: JumpRequest): void {
    this.wayBack.forget();
    this.isHeldUp = false;
    const way = { block: 'center', behavior: 'smooth', ...options } as const;
    const onFound = () => id && needToHighlight && this.highlight.start(id);
    const arrival = id ? this.jumps.toMessage(id, way, onFound) : Promise.resolve(false);
    // The page that has come for it is the chat's first, and the view stands nowhere yet.
    const isOpening = Boolean(this.opening);
    void arrival.then((hasArrived) => {
      if (id && isOpening && hasArrived === false) void this.position.goTo(landingGoal(this.chat, { id }));
      if (onEnd) onEnd(hasArrived);
      else if (hasArrived === false) tellIfGone(this.pager, id);
    });
  }

  onGoToMessage(message: unknown, needToHighlight = true): void {
    const { userID, localID }: MessageAttributes = recordOf(message);
    const row = this.chat.collection.findMessageByLocalId(userID, localID);
    this.goToMessageById({ messageId: idOfMessage(row ?? message), needToHighlight, options: { block: 'start' } });
  }

  handleScrollDownClick(): void {
    const { divider, messageId } = nextStopDown(this.chat, this.position);
    if (divider) {
      this.jumps.cancel();
      void this.position.goTo({ place: divider, block: 'center' }, 'smooth');
    } else if (messageId) {
      const onEnd = (hasArrived?: boolean) =>
        hasArrived === false && this.pager.isGone(messageId) && void this.scrollToBottom();
      this.goToMessageById({ messageId, onEnd });
    } else {
      void this.scrollToBottom();
    }
  }

  scrollToMention(): void {
    const go = (messageId: string) =>
      new Promise<boolean>((resolve) => {
        const onEnd = (hasArrived?: boolean) =>
          resolve(hasArrived || (hasArrived === false && this.pager.isGone(messageId)));
        this.goToMessageById({ messageId, needToHighlight: true, onEnd });
      });
    void this.mentions.visitFirst(go);
  }

  setChatScrollPosition(): void {
    const { position, pager, opening } = this;
    const { roomID, oldestMessageId } = this.chat.collection;
    const first = this.rowsInSight().find(({ attributes }) => !isLocalCopy(attributes));
    const isAtNewest = (position.wasAtBottom || this.wayBack.isNoted) && pager.endsAtNewest;
    const top = position.seen.find(({ piece }) => piece === first)?.top;
    if (opening?.target) keepPlace(roomID, opening.target);
    else if (!opening && oldestMessageId) keepPlace(roomID, isAtNewest ? {} : { id: first?.attributes._id, top });
  }

  remove(): this {
    this.lifetime.abort();
    this.jumps.cancel();
    for (const piece of [this.pager, this.position, this.outageCheck, this.readMarks, this.mentions, this.highlight])
      piece.stop();
    this.pinTracking.stop();
    this.dateChip.hide();
    this.rows.clear();
    return super.remove();
  }

  private subscribe(): void {
    const { chatModel, collection } = this.chat;
    this.listenTo(eventBus, {
      [APP_EVENTS.NEW_MESSAGE]: this.handleNewMessage,
      [APP_EVENTS.NEW_LOCAL_MESSAGE]: this.handleNewMessage,
      [APP_EVENTS.UPDATE_MESSAGE]: this.handleUpdate,
      [APP_EVENTS.DELETE_MESSAGE]: this.handleDeletion,
      [APP_EVENTS.READ_MESSAGES]: this.handleReading,
      [APP_EVENTS.GO_TO_MESSAGE]: this.onGoToMessage,
      [APP_EVENTS.SCROLL_BOTTOM]: this.scrollToBottom,
      [MVC_GLOBAL_EVENT.GO_TO_MESSAGE_BY_ID]: this.goToMessageById,
      [MVC_GLOBAL_EVENT.BEFORE_RELOAD]: this.setChatScrollPosition,
    });
    this.listenTo(channel('socket-channel'), APP_EVENTS.SOCKET_RECONNECT, this.handleReconnect);
    this.listenTo(channel('socket-channel'), APP_EVENTS.SOCKET_BEGINS_TO_HEAR, this.handleReconnect);
    this.listenTo(attention.events, 'change', this.handleReturn);
    this.listenTo(chatModel, {
      'change:unreadCount change:unreadMentionsCount': () => this.buttons.showCounts(chatModel),
      'change:lastMessage': this.noteLastMessage,
    });
    this.listenTo(collection, {
      'add:row': () => this.position.letGo(),
      'change:isFetching': () => this.nextPages.showWaiting(),
    });
    this.listenTo(this.chat.selectedMessagesCollection, 'update reset', () => this.handleSight());
    const { signal } = this.lifetime;
    const rowsInSight = () => this.position.seen.map(({ el }) => el);
    walkRowsByKey(this.el, this.list, rowsInSight, (end) => this.position.goToEnd(end), signal);
    // A list without rows, or at its edge, does not scroll.
    this.list.addEventListener('wheel', () => this.pager.isStalled && this.tryAgain(), { signal, passive: true });
  }

  private handlePage(): void {
    const { opening, chat } = this;
    this.opening = undefined;
    this.signs.stop();
    if (this.pager.takesLiveMessages) this.live.flush();
    if (!opening || this.jumps.isUnderWay) {
      const goal = this.wayBack.take(this.pager.takesLiveMessages);
      if (goal) void this.position.goTo(goal);
      else this.position.redraw();
      return;
    }

    const { target } = opening;
    if (target && !this.pager.loadsBothWays && !chat.collection.findMessageById(target.id)) {
      const options = { block: target.isHighlighted ? 'center' : 'start', behavior: 'instant' } as const;
      this.goToMessageById({ messageId: target.id, needToHighlight: target.isHighlighted, options });
    } else if (target?.isHighlighted) {
      this.highlight.start(target.id);
      tellIfGone(this.pager, target.id);
    }
    const goal = landingGoal(chat, target);
    void this.position.goTo(goal);
    // Another device has read on while the page was on its way.
    if (!goal.place && !this.pager.endsAtNewest) void this.scrollToBottom();
  }

  /** What the user has written shows even when the history does not. */
  private handleFailedPage(): void {
    if (this.pager.hasStarted) {
      this.handleSight();
      return;
    }
    this.signs.fail(this.pager.willTryAgain);
    this.live.addUnsent();
    void this.position.goTo({});
  }

  /** Everything that depends on what the user has in view. */
  private handleSight(wasScrolled = false): void {
    const { position, pager, jumps } = this;
    const isLoaded = pager.hasStarted && this.chat.collection.length > 0;
    const { isAtBottom } = position;
    if (!isAtBottom && attention.isPageInSight) this.wayBack.forget();
    this.buttons.showWayDown(isLoaded && !(isAtBottom && pager.endsAtNewest && !pager.lacksNewest));
    if (wasScrolled) {
      pager.tryAgain();
      this.isHeldUp = false;
      this.dateChip.show(position.seen);
    } else {
      this.dateChip.checkDay(position.seen[0]);
    }
    tintScrollbarLane(this.list, position.seen, this.chat.selectedMessagesCollection);
    if (this.opening || jumps.isUnderWay) return;

    const rows = this.rowsInSight();
    if (attention.isReading) {
      this.readMarks.see(rows);
      this.mentions.see(rows);
    }
    this.pinTracking.see(rows.at(-1)?.attributes.created);
    this.outageCheck.check(rows);
    this.nextPages.goOn(wasScrolled);
  }

  /** The dialog has been hidden or covered, or is in sight again. */
  private handleReturn(): void {
    const goal = this.wayBack.take(this.pager.takesLiveMessages);
    if (goal && !this.opening && !this.jumps.isUnderWay) void this.position.goTo(goal);
    else this.handleSight();
  }

  private handleNewMessage(message: MessageAttributes): void {
    const { chatModel, collection } = this.chat;
    if (message?.roomID !== collection.roomID) return;
    const isOwn = message.direction !== MESSAGE_DIRECTION.INCOMING;
    const isNews = this.live.note(message);
    const hasPlace = this.pager.takesLiveMessages;
    const { isPageInSight, isReading } = attention;
    // Beside another window the chat goes on to the newest message, even when it does not count as read.
    const isFollowed = hasPlace && this.position.isAtBottom && !this.jumps.isLeaving && isPageInSight;
    const isReadAtOnce = isFollowed && isReading;

    // The dispatcher counts for a chat that is not marked as open.
    if (isNews && !isOwn && !isReadAtOnce && chatModel.get('isActive')) {
      if (message.serviceMessage) {
        // Whether a notice counts is for the server to say.
        refreshChat(message.roomID);
      } else {
        chatModel.incUnreadCount();
        this.mentions.add(message);
      }
    }
    // The user's own copy waits neither for the first page, nor until an outage has been made up for.
    const isAhead = isNews && !hasPlace && isLocalCopy(message) && (!this.pager.hasStarted || this.pager.endsAtNewest);
    const getsRow = hasPlace || isAhead || this.live.hasCopy(message);
    if (hasPlace && this.position.isAtBottom && !isPageInSight) this.wayBack.note();
    if (getsRow) this.live.add(message);
    // Also when it has a row: the page that is on its way may replace the history, and be older than the message.
    // A page that has failed may be on its way again, unasked.
    if (collection.isFetching || this.pager.isStalled) this.live.queue(message);

    // An echo may move its row: to the next day, or behind what an outage had kept back.
    if (isAhead || ((isNews || isOwn) && isFollowed)) {
      this.wayBack.forget();
      if (!isOwn && isReading) this.readMarks.sendReadMessage(message);
      this.position.followNewest();
    } else if (getsRow) {
      this.position.redraw();
    }
    // Not for what they have sent from another device: here they are reading something else.
    if (isNews && isLocalCopy(message) && !isFollowed) void this.scrollToBottom();
  }

  private handleUpdate(record: MessageAttributes): void {
    this.live.change(record);
    if (record.roomID === this.chat.collection.roomID) this.mentions.change(record);
  }

  private handleDeletion(deletion: Deletion): void {
    this.live.forget(deletedId(deletion));
    if (deletion.roomID === this.chat.collection.roomID) this.mentions.fetchSoon();
  }

  private handleReading({ roomID, maxMessageId = '', ...notice }: ReadNotice): void {
    const isOwn = roomID === this.chat.collection.roomID && isOwnReading(notice);
    if (isOwn && !this.readMarks.hasReached(maxMessageId)) this.mentions.forgetUpTo(maxMessageId);
  }

  private handleReconnect(): void {
    attention.noteOutage();
    this.mentions.fetch();
    if (!this.pager.hasStarted && this.pager.isStalled) {
      this.open();
      return;
    }
    if (this.pager.loadsBothWays) {
      if (this.position.isAtBottom && this.pager.endsAtNewest) this.wayBack.note();
      this.pager.noteOutage();
      this.outageCheck.doubtAll();
      this.goOn();
    } else {
      const { opening } = this;
      this.setChatScrollPosition();
      this.clear();
      this.opening = opening;
      this.pager.noteOutage();
      this.open();
    }
  }

  /** Towards the newest message, as far as the user wants to go. */
  private goOn(): void {
    if (this.isHeldUp) void this.scrollToBottom();
    else this.handleSight();
  }

  private tryAgain(): void {
    this.pager.tryAgain();
    if (this.pager.hasStarted) this.handleSight();
    else if (!this.pager.isStalled) this.open();
  }

  private noteLastMessage(): void {
    const last = this.chat.chatModel.get('lastMessage');
    if (last && !isLocalCopy(last)) this.newestId = last.messageId;
  }

  private rowsInSight(): HistoryRow[] {
    return this.position.piecesInSight().filter(isHistoryRow);
  }
}
