import type Backbone from 'backbone';
import _ from 'underscore';
import { offlineManager } from '../../../connection/offline';
import { RetryTimer } from '../../../connection/socket';
import { appStateManager } from '../../../core/app-state';
import { attention } from '../../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../../core/bus';
import { CHAT_RENDER_DIRECTION } from '../../../core/consts';
import { type RoomUpdate, updateChatDI } from '../../../core/helpers';
import { attempt } from '../../../core/logging';
import { listOfAnswer } from '../../living';
import { oneAtATime } from '../following/oneAtATime';
import { refreshChat, takeAnswer } from '../following/refreshChat';
import type { ChatAttributes } from '../record/attributes';
import { livingChats } from '../record/BaseChatModel';
import { ChatModel } from '../record/ChatModel';
import { roomIDOf } from '../record/roomIds';
import { ChatPages } from './ChatPages';
import { catchUp, noteStanding, type Standing } from './catchUp';
import { DisplayOrder, type Front } from './DisplayOrder';
import { DistantChats } from './DistantChats';
import { UnreadTotal } from './UnreadTotal';

const ON_TOP = { direction: CHAT_RENDER_DIRECTION.PREPEND } as Backbone.AddOptions;

/** While another section shows: several screens of them, and little to keep for weeks. */
const MOST_PAUSED = 200;

const livingLists = new Set<ChatsCollection>();

export function tellLists(deliver: (list: ChatsCollection) => void): void {
  for (const list of [...livingLists]) attempt('The chat list could not follow an event', () => deliver(list));
}

/** The open chat's record, when a list can take it over as its own: a contact or a found message it cannot. */
function openChatOf(roomID: string | undefined): ChatModel | undefined {
  const chat = appStateManager.getCurrentChat();
  const isPlain = chat instanceof ChatModel && chat.constructor === ChatModel;
  return isPlain && chat.roomID === roomID && !chat.hasEnded ? chat : undefined;
}

/**
 * The user's chats, one record per room id. `order` is what the screen shows, and "reorder" tells that a chat has moved
 * in it; `models` is sorted only when chats are added. Order and total follow events: change nothing here silently.
 */
export class ChatsCollection extends ChatPages {
  model = ChatModel;
  readonly order = new DisplayOrder<ChatModel>();
  private readonly total = new UnreadTotal();
  private readonly holds = new Map<ChatModel, () => void>();
  /** The unlisted chats that are being fetched. */
  private readonly arriving = new Map<string, ChatModel>();
  /**
   * Where each of them goes, as of when it was asked for first: a later try must not raise it. For a room that the server
   * may not list yet, also the other party of its call.
   */
  private readonly awaited = new Map<string, { front: Front; callerId?: string }>();
  /** What was announced while a page was on its way, which may not know of it: the last message's id by room. */
  private readonly announced = new Map<string, string | undefined>();
  /** The chats that changed meanwhile in another way, by room or by entry, and the rooms that went. */
  private readonly changed = new Set<string | undefined>();
  private readonly dropped = new Set<string | undefined>();
  /** Until it has come to its end. The next one takes its standing over, or would stop at the pages merged so far. */
  private catchingUp?: { standing: Standing; hasFailed: boolean };
  private isPaused = false;
  private readonly retries = new RetryTimer();
  private readonly distantChats = new DistantChats();

  constructor() {
    super();
    livingLists.add(this);
    channel('chats-channel').reply(APP_EVENTS.IS_CHAT_DOWNLOADED, this.answerFinder);
    this.on('add', this.enter);
    this.on('remove', this.leave);
    this.on('reset', this.startAfresh);
    this.on('change', this.followChange);
  }

  comparator = (one: ChatModel, other: ChatModel): number => {
    const [pin, otherPin] = [one.get('pinned') ?? 0, other.get('pinned') ?? 0];
    if (pin || otherPin) return pin > otherPin ? 1 : -1;
    return (one.get('lastUpdate') ?? 0) > (other.get('lastUpdate') ?? 0) ? 1 : -1;
  };

  /** The open chat outlives its list, and the next list takes that record over instead of making a second one. */
  parse(answer: unknown): object[] {
    const entries = super.parse(answer) as ChatAttributes[];
    return entries
      .filter((entry) => !this.dropped.has(roomIDOf(entry)))
      .map((entry): object => {
        const listed = this.getModelByRoomID(roomIDOf(entry) ?? '');
        // It is fetched again, and would show meanwhile what it was before the change.
        if (listed && this.hasChanged(entry)) return listed;
        const open = openChatOf(this.modelId(entry));
        open?.set(open.parse(entry), { validate: true });
        return open ?? entry;
      });
  }

  /** By room, because a chat that the server has not listed yet has no `_id`. */
  modelId(attributes: ChatAttributes): string | undefined {
    return roomIDOf(attributes) ?? attributes._id;
  }

  readonly getModelByRoomID = (roomID: string): ChatModel | null => {
    const chat = this.get(roomID);
    return chat instanceof ChatModel ? chat : null;
  };

  /** Sums all chats anew. Between two calls the total follows each change by itself. */
  onCountUndreadChats(): void {
    for (const chat of this.models) this.total.count(chat);
    this.announceTotal();
  }

  updateChat(update: RoomUpdate): ChatModel | null {
    return updateChatDI(update, this.models);
  }

  /** First among the unpinned chats, until a newer one passes it or `putBack` is called. */
  putInFront(roomID: string): void {
    const chat = this.getModelByRoomID(roomID);
    if (chat && this.order.lead(chat)) this.trigger('reorder', chat);
  }

  putBack(roomID: string): void {
    const chat = this.getModelByRoomID(roomID);
    if (chat && this.order.place(chat)) this.trigger('reorder', chat);
  }

  /** Fetches a chat that is not listed and puts it on top. When the server has none, a call's other party fills it. */
  addNewChat(roomID: string, callerId?: string): void {
    if (!this.isChatsLoaded || this.getModelByRoomID(roomID)) return;
    const earlier = this.awaited.get(roomID);
    this.awaited.set(roomID, {
      front: earlier?.front ?? this.order.reserveFront(),
      callerId: callerId ?? earlier?.callerId,
    });
    this.fetchUnlisted(roomID);
  }

  /** The server has spoken of this room, so it has an entry for it. */
  expectChat(roomID: string, messageId?: string): void {
    if (this.isFetching) this.announced.set(roomID, messageId ?? this.announced.get(roomID));
    const chat = this.getModelByRoomID(roomID);
    if (!chat) this.addNewChat(roomID);
    else if (!chat.hasServerEntry) refreshChat(roomID);
  }

  /** Something has changed in this room or entry: a page that is on its way may not know of it. */
  outdate(id: string): void {
    if (this.isFetching) this.changed.add(id);
  }

  /** The user has written into this room: it is listed at once, named as the record that was written into. */
  showWrittenChat(roomID: string): void {
    if (this.getModelByRoomID(roomID)) return;
    const copy = livingChats.byRoom.find(roomID).find((chat) => chat.has('chatType'));
    const known = _.pick(copy?.attributes ?? {}, 'chatId', 'chatType', 'user', 'room', 'favorites');
    this.add(openChatOf(roomID) ?? { ...known, roomID, isActive: attention.isOpen(roomID) }, ON_TOP);
  }

  /** A group that the user has just created opens, whether this or the server's announcement comes first. */
  openNewGroup(roomID: string): void {
    if (!this.getModelByRoomID(roomID)) this.expectChat(roomID);
    // It may have been made for the call that covers the chats. Whoever takes others into it stays there.
    attention.keepCovered(() => channel('chats-channel').trigger(APP_EVENTS.ROOM_NAVIGATE_REQUEST, { roomID }));
  }

  /** The server has deleted the chat, or this user's part in it. */
  dropChat(roomID: string): void {
    this.announced.delete(roomID);
    if (this.isFetching) this.dropped.add(roomID);
    this.arriving.get(roomID)?.release();
    const chat = this.getModelByRoomID(roomID);
    chat?.trigger('destroy', chat, this, {});
  }

  /**
   * Another section shows. The chats go on following the server, so that they stand there at once when theirs comes back;
   * all that would ask for pages waits until then.
   */
  pause(): void {
    this.isPaused = true;
    channel('chats-channel').stopReplying(APP_EVENTS.IS_CHAT_DOWNLOADED, this.answerFinder);
    this.abortRequest();
    this.retries.reset();
    this.distantChats.stop();
    const beyond = this.order.slice(MOST_PAUSED);
    if (beyond.length === 0) return;
    // Measured: to take thousands out one by one costs more than to begin anew with the others.
    this.reset(this.order.slice(0, MOST_PAUSED), { silent: true });
    for (const chat of beyond) this.forget(chat);
    this.pageOnBelow(MOST_PAUSED);
  }

  /** Its section shows again. The answer brings what no event has told. */
  resume(): void {
    this.isPaused = false;
    channel('chats-channel').reply(APP_EVENTS.IS_CHAT_DOWNLOADED, this.answerFinder);
    void this.readNews();
  }

  /** Brings in what has happened while the socket was down. */
  async catchUp(): Promise<void> {
    // The first page is on its way, and its caller waits for it. It may have left the server before the news.
    if (this.isFetching && !this.isChatsLoaded) {
      this.once('sync', () => queueMicrotask(() => void this.catchUp()));
      return;
    }
    for (const chat of this.models) chat.mayBeOutdated = chat.hasServerEntry;
    if (!this.isPaused) await this.readNews();
  }

  /** A catch-up that has failed comes first, also in a list that has reached its end. */
  async fetchNextPageChats(): Promise<boolean> {
    if (!this.catchingUp?.hasFailed) return super.fetchNextPageChats();
    await this.readNews();
    return !this.catchingUp;
  }

  /** Ends the list and its records, but for those that somebody holds and for the current chat. */
  release(): void {
    livingLists.delete(this);
    this.retries.reset();
    this.distantChats.stop();
    channel('chats-channel').stopReplying(APP_EVENTS.IS_CHAT_DOWNLOADED, this.answerFinder);
    for (const chat of this.arriving.values()) chat.release();
    super.release();
    this.startAfresh();
  }

  protected handlePage(entries: ChatAttributes[]): void {
    const lastMessageIds = new Map(entries.map((entry) => [roomIDOf(entry), entry.lastMessageId]));
    for (const [roomID, messageId] of this.announced) {
      if (!this.getModelByRoomID(roomID)) this.addNewChat(roomID);
      else if (lastMessageIds.has(roomID) && (!messageId || lastMessageIds.get(roomID) !== messageId))
        refreshChat(roomID);
    }
    for (const entry of entries) {
      const roomID = roomIDOf(entry);
      if (roomID && this.hasChanged(entry)) refreshChat(roomID);
    }
    for (const meanwhile of [this.announced, this.changed, this.dropped]) meanwhile.clear();
  }

  /** Merges the first pages until one brings no news. */
  private async readNews(): Promise<void> {
    const run = { standing: this.catchingUp?.standing ?? noteStanding(this.order.slice()), hasFailed: false };
    this.catchingUp = run;
    this.retries.cancel();
    this.distantChats.stop();
    const pages = await catchUp(run.standing, (page) => this.mergePage(page));
    run.hasFailed = pages === 0;
    if (this.catchingUp !== run || this.isPaused || !livingLists.has(this)) return;
    if (!run.hasFailed) {
      this.catchingUp = undefined;
      this.retries.reset();
      this.distantChats.look(run.standing.shown, pages + 1);
    } else if (!offlineManager.showStatus) {
      this.retries.schedule(() => void this.readNews());
    }
  }

  private hasChanged(entry: ChatAttributes): boolean {
    return [roomIDOf(entry), entry._id, entry.chatId].some((id) => this.changed.has(id));
  }

  private readonly answerFinder = () => this.getModelByRoomID;

  private readonly fetchUnlisted = oneAtATime('A new chat could not be fetched', async (roomID) => {
    if (!livingLists.has(this)) return;
    // Another event came while it was fetched, and the answer may not have known of it.
    if (this.getModelByRoomID(roomID)) return refreshChat(roomID);
    const chat = new ChatModel({ roomID });
    this.arriving.set(roomID, chat);
    try {
      await this.bringIn(chat, roomID);
    } finally {
      this.arriving.delete(roomID);
      chat.release();
    }
  });

  private async bringIn(chat: ChatModel, roomID: string): Promise<void> {
    const answer = await chat.fetch();
    const { front, callerId } = this.awaited.get(roomID) ?? {};
    this.awaited.delete(roomID);
    const placement = { ...ON_TOP, front };
    const isFound = listOfAnswer(answer).length > 0;
    if (!isFound && callerId) await new Promise<void>((resolve) => chat.handleNewChatInfo(callerId, resolve));
    if (chat.hasEnded || chat.has('errorMessage') || (!isFound && !chat.has('user'))) return;
    eventBus.trigger(APP_EVENTS.CONFERENCE_UPDATE, answer);
    const earlier = this.getModelByRoomID(roomID) ?? openChatOf(roomID);
    if (earlier && isFound) takeAnswer(earlier, answer);
    this.add(earlier ?? chat.set({ data: undefined, isActive: attention.isOpen(roomID) }), placement);
  }

  private enter(
    chat: ChatModel,
    _list?: unknown,
    { direction, front }: { direction?: string; front?: Front } = {},
  ): void {
    if (!this.holds.has(chat)) this.holds.set(chat, chat.hold());
    this.isChatsLoaded = true;
    this.total.count(chat);
    if (direction === CHAT_RENDER_DIRECTION.PREPEND) this.order.lead(chat, front);
    else this.order.place(chat);
  }

  private leave(chat: ChatModel): void {
    this.leavers.add(chat.roomID);
    if (this.forget(chat)) this.announceTotal();
  }

  /** Answers whether the total has changed. */
  private forget(chat: ChatModel): boolean {
    this.order.remove(chat);
    this.holds.get(chat)?.();
    this.holds.delete(chat);
    return this.total.forget(chat);
  }

  private startAfresh(): void {
    const kept = new Set(this.models);
    for (const [chat, letGo] of this.holds) {
      if (kept.has(chat)) continue;
      this.holds.delete(chat);
      this.total.forget(chat);
      letGo();
    }
    this.order.clear();
    for (const chat of this.models) this.enter(chat);
  }

  private followChange(chat: ChatModel): void {
    if (!this.holds.has(chat)) return;
    const hasSunk = Number(chat.get('lastUpdate')) < Number(chat.previous('lastUpdate'));
    if (hasSunk || (chat.hasChanged('pinned') && !chat.has('pinned'))) this.leavers.add(chat.roomID);
    const hasMoved = chat.hasChanged('lastUpdate')
      ? this.order.place(chat)
      : chat.hasChanged('pinned') && this.order.followPin(chat);
    if (hasMoved) this.trigger('reorder', chat);
    if (this.total.count(chat)) this.announceTotal();
  }

  private announceTotal(): void {
    eventBus.trigger(APP_EVENTS.MISSED_MESSAGE, this.total.value);
  }
}
