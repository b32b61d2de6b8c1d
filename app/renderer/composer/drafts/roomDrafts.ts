import { isAxiosError } from 'axios';
import { compact, isEmpty, once } from 'underscore';
import { loggable } from '../../connection/logging';
import { webApiHolder } from '../../connection/rest';
import { asRecord, loginUserManager } from '../../connection/session';
import {
  type ClientEvent,
  FORWARD_EVENT,
  outbox,
  SEND_EVENT,
  sentEvents,
  socketIOManager,
} from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { connectivityChecker, pageReload } from '../../core/connectivity';
import { CHAT_TYPES } from '../../core/consts';
import { log } from '../../core/logging';
import { dropDeliveredIn, unsentMessages } from '../../message-actions';
import {
  type ChatAttributes,
  ChatModel,
  chatPagePath,
  type DraftNotice,
  draftedChats,
  findListedChat,
  getChatModelById,
  isWordless,
  isWrittenHere,
  roomIDOf,
  usesUpDraft,
} from '../../records/chats';
import { listOfAnswer, route } from '../../records/living';
import { type MessageRecord, messageApi } from '../../records/messages';
import { gistOf } from './decideDraft';
import { hiddenSenders, keptTexts } from './keptTexts';
import { RoomDraft } from './RoomDraft';
import { unfinishedWork } from './unfinishedWork';

const COMPARE_AGAIN_MS = 10_000;

/**
 * So long a message waits for what it would end unread. On a line that needs 3 s each way the answer took up to 24 s: the page
 * asks for much else when it is back.
 */
const READ_LIMIT_MS = 28_000;

/** What a server answers to a question that it does not know, or takes for another one. */
const UNKNOWN_PATH: unknown[] = [400, 404];

/** The chat's messages wait for the search that says what has ended a draft. */
const SEARCH_LIMIT_MS = 5000;

/** Before each new try of a search that has failed, or taken too long. */
const SEARCH_PAUSES_MS = [1000, 3000, 10_000, 30_000];

/**
 * A crash takes the last second from page storage. So what waits there at a start may have left: in these chats, until the
 * server has said so or not.
 */
let doubted: Set<string> | undefined;

const draftIn = ({ name, payload }: ClientEvent): DraftNotice | undefined =>
  name === 'draft' ? asRecord(payload) : undefined;

/** A forward ends no draft, but stays in its place between the messages. */
const messageIn = ({ name, payload }: ClientEvent): { roomID?: string } | undefined =>
  name === SEND_EVENT || name === FORWARD_EVENT ? asRecord(payload) : undefined;

const isGroup = (roomID: string) => roomID.startsWith(`${CHAT_TYPES.ROOM}-`);

/** Only the server's own empty list means that the group was deleted, or the user removed from it. */
function isGone({ attributes, roomID }: ChatModel): boolean {
  const { list } = asRecord(asRecord(attributes).data);
  return isGroup(roomID ?? '') && Array.isArray(list) && list.length === 0;
}

const byRoom = new Map<string, RoomDraft>();

const find = (roomID: string | null | undefined) => byRoom.get(roomID ?? '');

/** Of chats that have not been opened since the start, as they were before an outage: while it is asked what that has ended. */
const listed = new Map<string, RoomDraft>();

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function handleServerDraft({ roomID = '', draftMessage = null }: DraftNotice = {}): void {
  const kept = keptTexts.get(roomID);
  if (kept && gistOf(kept) === gistOf(draftMessage)) keptTexts.drop(roomID);
  find(roomID)?.handleServerDraft(draftMessage);
}

/** As it is shown, and as it leaves, which "Redo" and the outbox do later. */
function handleMessage(message: MessageRecord): void {
  if (usesUpDraft(message)) find(message.roomID)?.handleMessage(isWordless(message));
}

function handleLocalMessage(message: MessageRecord, { isSentNow = true } = {}): void {
  const { roomID = '' } = message;
  handleMessage(message);
  // A file of before the quit ends a draft on the server that nobody here knows yet. A kept text is compared anyway.
  if (find(roomID) || isSentNow || keptTexts.get(roomID)) return;
  getChatModelById({
    roomID,
    success(fetched, chat) {
      if (fetched && isGone(fetched)) unsentMessages.loseRoom(roomID);
      else roomDrafts.of(chat);
      fetched?.release();
    },
  });
}

/** The server also ends the draft for a photo from the user's phone. */
function handleArrival(message: MessageRecord): void {
  const { userID, roomID = '' } = message;
  if (userID !== loginUserManager.getUserId() || isWrittenHere(message) || !usesUpDraft(message)) return;
  // Its chat may not have been opened since the start. A kept text is compared anyway.
  const chat = isWordless(message) && !find(roomID) && !keptTexts.get(roomID) && findListedChat(roomID);
  if (chat) roomDrafts.of(chat);
  find(roomID)?.handleForeignMessage(isWordless(message));
}

function handleDeletion({ roomID = '' }: { roomID?: string } = {}): void {
  find(roomID)?.handleDeleteDraft();
  // The server would refuse it.
  outbox.remove((event) => draftIn(event)?.roomID === roomID);
  keptTexts.drop(roomID);
  hiddenSenders.drop(roomID);
}

/** A turn later, when the chat has closed if it was open. */
function forgetRoom({ roomID = '' }: { roomID?: string } = {}): void {
  handleDeletion({ roomID });
  setTimeout(() => {
    byRoom.delete(roomID);
    unfinishedWork.drop(roomID);
  });
}

function forgetAll(): void {
  for (const draft of byRoom.values()) draft.stopTimers();
  byRoom.clear();
  listed.clear();
  unfinishedWork.clear();
  doubted = undefined;
}

/**
 * What the server has not handed back, and of which it is known what the server held before. It does not leave blindly after
 * an outage or a quit: another device may have written, too. Page storage holds it until the server does.
 */
function takeWaiting(): string[] {
  const waiting = new Set(keptTexts.rooms().filter((roomID) => keptTexts.get(roomID)?.gists));
  outbox.remove((event) => {
    const { roomID = '' } = draftIn(event) ?? {};
    if (byRoom.has(roomID)) waiting.add(roomID);
    return waiting.has(roomID);
  });
  return [...waiting];
}

function roomsOfMessages(): string[] {
  const rooms = outbox.events().map((event) => messageIn(event)?.roomID);
  // Those that have failed may stand in a chat that has gone meanwhile.
  return compact([...rooms, ...unsentMessages.all().map(({ roomID }) => roomID)]);
}

/** The server ends a chat's draft for a message that has waited, and another device may have written it meanwhile. */
async function compareBeforeMessages(roomID: string): Promise<void> {
  const letLeave = once(socketIOManager.holdBack((event) => messageIn(event)?.roomID === roomID));
  const timer = setTimeout(letLeave, READ_LIMIT_MS);
  await Promise.all([compareAfterOutage(roomID), doubted?.has(roomID) && dropDoubted(roomID)]);
  clearTimeout(timer);
  letLeave();
}

async function dropDoubted(roomID: string): Promise<void> {
  if (await dropDeliveredIn(roomID, unsentMessages.waitingIn(roomID), READ_LIMIT_MS)) doubted?.delete(roomID);
}

/**
 * The server ends a draft also for a photo that its writer has sent from a phone while the line was down here. Answers
 * nothing when that cannot be told just now.
 */
async function isEndedByFile(roomID: string, since: number, signal?: AbortSignal): Promise<boolean | undefined> {
  const params = { roomID, senderId: loginUserManager.getUserId(), minDate: since, size: 100 };
  try {
    const sent = (await messageApi.searchQuery({ params, signal })).data.list.filter(usesUpDraft);
    return sent.length > 0 && sent.every(isWordless);
  } catch (error) {
    // An older server has no such search. Whatever else fails must not cost the words.
    return isAxiosError(error) && UNKNOWN_PATH.includes(error.response?.status) ? false : undefined;
  }
}

/** Meanwhile the server holds the words again: a quit waits for nobody. The next page would take them for new ones. */
async function explainEnd(roomID: string): Promise<void> {
  const isSameSession = loginUserManager.watchSession();
  const letReload = pageReload.hold();
  for (const pauseMs of SEARCH_PAUSES_MS) {
    await pause(pauseMs);
    const draft = find(roomID);
    const since = isSameSession() && draft?.doubtedSince;
    if (!since) break;
    const isForFile = await isEndedByFile(roomID, since);
    if (isForFile !== undefined && isSameSession()) draft.explainEnd(isForFile);
  }
  letReload();
}

async function compareAfterOutage(roomID: string): Promise<void> {
  const chat = new ChatModel({ roomID });
  const isSameSession = loginUserManager.watchSession();
  const draft = find(roomID);
  const handleReturn = draft?.awaitReturn();
  try {
    await chat.fetch();
    chat.injectDraftObj();
    const told = chat.get('draftMessage') ?? null;
    const heldAt = draft?.doubtedSince ?? (chat.hasServerEntry && !told && draft?.heldAt);
    // It takes a while, and the page may be left or killed.
    if (heldAt) draft?.keep();
    const isForFile = heldAt ? await isEndedByFile(roomID, heldAt, AbortSignal.timeout(SEARCH_LIMIT_MS)) : false;
    if (!isSameSession()) return;
    if (!chat.hasServerEntry && isGroup(roomID)) {
      // The user has been removed from the group. Nobody takes the text now, and it stays where it is.
      handleReturn?.(undefined);
      if (isGone(chat)) unsentMessages.loseRoom(roomID);
      return;
    }
    if (!handleReturn && find(roomID)) {
      // The chat has been opened meanwhile. What was sent there since may still be a draft in this entry.
      await compareAfterOutage(roomID);
      return;
    }
    // A message that leaves from here later ends what is pushed now.
    if (!handleReturn) byRoom.set(roomID, new RoomDraft(chat));
    const answer = handleReturn ?? find(roomID)?.awaitReturn();
    const isGuess = isForFile === undefined;
    if (heldAt && !isGuess) draft?.explainEnd(isForFile);
    answer?.(told, !told && isForFile !== false, isGuess);
    if (isGuess) void explainEnd(roomID);
  } catch (error) {
    log.error('A draft could not be compared with what another device may have written:', loggable(error));
    // Otherwise the next connection does it.
    const tryAgain = () => isSameSession() && socketIOManager.isLoginned && compareAfterOutage(roomID);
    setTimeout(tryAgain, COMPARE_AGAIN_MS);
  } finally {
    chat.release();
  }
}

const unsettledRooms = () => [...byRoom].filter(([, draft]) => draft.mayDiffer).map(([roomID]) => roomID);

/**
 * Of chats that have not been opened since the start, the list still knows what their drafts were before the outage. What has
 * ended one has brought its chat to the top of the server's list. Answers their rooms.
 */
async function takeUpEnded(): Promise<string[]> {
  const isSameSession = loginUserManager.watchSession();
  // At once: the list is about to be read anew.
  for (const chat of draftedChats()) {
    const roomID = chat.roomID ?? '';
    if (!find(roomID) && !keptTexts.get(roomID) && !listed.has(roomID)) listed.set(roomID, new RoomDraft(chat));
  }
  for (const pauseMs of [0, ...SEARCH_PAUSES_MS]) {
    if (pauseMs) await pause(pauseMs);
    if (listed.size === 0 || !isSameSession()) break;
    try {
      const entries: ChatAttributes[] = listOfAnswer(await webApiHolder.requireClient().get(chatPagePath(1)));
      const ended = entries.filter(({ draftMessage }) => isEmpty(draftMessage)).map((entry) => roomIDOf(entry) ?? '');
      const rooms = isSameSession() ? ended.filter((roomID) => listed.has(roomID)) : [];
      for (const roomID of rooms) if (!find(roomID)) byRoom.set(roomID, listed.get(roomID) as RoomDraft);
      listed.clear();
      return rooms;
    } catch (error) {
      log.error('The drafts of the chat list could not be compared:', loggable(error));
    }
  }
  if (isSameSession()) listed.clear();
  return [];
}

/** The page is about to load anew, and would know no more what stood in its fields. */
async function compareBeforeReload(): Promise<void> {
  const letReload = pageReload.hold();
  await takeUpEnded();
  await Promise.all(unsettledRooms().map(compareAfterOutage));
  letReload();
}

function compareAll(): void {
  const ofMessages = roomsOfMessages();
  // At the session's first connection the list has only just been read.
  if (doubted) void takeUpEnded().then((rooms) => rooms.forEach(compareAfterOutage));
  doubted ??= new Set(ofMessages);
  for (const roomID of new Set([...takeWaiting(), ...ofMessages, ...unsettledRooms()]))
    void compareBeforeMessages(roomID);
}

/**
 * The one keeper of each chat's draft, whether or not the chat has a composer. It stays: a message may leave for the chat
 * at any time, perhaps when a document has been converted.
 */
export const roomDrafts = {
  /** Answers the way to stop. */
  start(): () => void {
    connectivityChecker.events.on('up', compareBeforeReload);
    const stops = [
      () => connectivityChecker.events.off('up', compareBeforeReload),
      route(eventBus, {
        [APP_EVENTS.DRAFT]: handleServerDraft,
        [APP_EVENTS.NEW_LOCAL_MESSAGE]: handleLocalMessage,
        [APP_EVENTS.NEW_MESSAGE]: handleArrival,
        [APP_EVENTS.DELETE_DRAFT_MESSAGE]: handleDeletion,
        [APP_EVENTS.DELETE_ROOM]: forgetRoom,
      }),
      route(sentEvents, { [SEND_EVENT]: handleMessage }),
      route(channel('socket-channel'), { [APP_EVENTS.SOCKET_CONNECT]: compareAll }),
      loginUserManager.onSessionEnd(forgetAll),
      forgetAll,
    ];
    return () => {
      for (const stop of stops) stop();
    };
  },

  /** Also for a chat that is only about to get a message: the server ends its draft for that, and is given it again. */
  of(chat: ChatModel): RoomDraft {
    const existing = find(chat.roomID);
    if (existing && !existing.isSettled) return existing;
    chat.injectDraftObj();
    const draft = listed.get(chat.roomID ?? '') ?? new RoomDraft(chat);
    byRoom.set(chat.roomID ?? '', draft);
    return draft;
  },
};
