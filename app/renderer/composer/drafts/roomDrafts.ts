import { loggable } from '../../connection/logging';
import { asRecord, loginUserManager } from '../../connection/session';
import { type ClientEvent, outbox } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { log } from '../../core/logging';
import { ChatModel, type Draft } from '../../records/chats';
import { route } from '../../records/living';
import type { MessageRecord } from '../../records/messages';
import { keptTexts, leftDrafts } from './keptTexts';
import { RoomDraft } from './RoomDraft';
import { unfinishedWork } from './unfinishedWork';

interface DraftNotice {
  roomID?: string;
  draftMessage?: Draft | null;
}

const draftIn = ({ name, payload }: ClientEvent): DraftNotice | undefined =>
  name === 'draft' ? asRecord(payload) : undefined;

const byRoom = new Map<string, RoomDraft>();

const find = (roomID: string | null | undefined) => byRoom.get(roomID ?? '');

function handleServerDraft({ roomID = '', draftMessage = null }: DraftNotice = {}): void {
  if (draftMessage && keptTexts.get(roomID)?.message === draftMessage.message) keptTexts.drop(roomID);
  find(roomID)?.handleServerDraft(draftMessage);
}

function handleEcho({ roomID, localID, userID }: MessageRecord): void {
  if (userID === loginUserManager.getUserId()) find(roomID)?.handleEcho(localID);
}

function handleDeletion({ roomID = '' }: { roomID?: string } = {}): void {
  find(roomID)?.handleDeleteDraft();
  // The server would refuse it.
  outbox.remove((event) => draftIn(event)?.roomID === roomID);
  keptTexts.drop(roomID);
  leftDrafts.drop(roomID);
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
  byRoom.clear();
  unfinishedWork.clear();
}

/**
 * Drafts that were written during an outage do not leave blindly: another device may have written there, too. The texts
 * lie in page storage until the server has handed them back.
 */
function takeWaiting(): Map<string, Draft | null> {
  const waiting = new Map<string, Draft | null>();
  outbox.remove((event) => {
    const { roomID, draftMessage = null } = draftIn(event) ?? {};
    if (!roomID || !(byRoom.has(roomID) || keptTexts.get(roomID)?.gists)) return false;
    waiting.set(roomID, draftMessage);
    return true;
  });
  return waiting;
}

async function compareAfterOutage(roomID: string, waiting: Draft | null | undefined): Promise<void> {
  const chat = new ChatModel({ roomID });
  const releaseReload = pageReload.hold();
  const isSameSession = loginUserManager.watchSession();
  const before = find(roomID);
  const handleReturn = before?.awaitReturn();
  const present = () => find(roomID) ?? new RoomDraft(chat, waiting);
  try {
    await chat.fetch();
    chat.injectDraftObj();
    if (isSameSession()) (handleReturn ?? present().awaitReturn())(chat.get('draftMessage') ?? null);
  } catch (error) {
    log.error('A draft could not be compared with what another device may have written:', loggable(error));
    if (waiting !== undefined && isSameSession()) present().pushAgain();
  } finally {
    chat.release();
    releaseReload();
  }
}

function compareAll(): void {
  const waiting = takeWaiting();
  const unsettled = [...byRoom].filter(([, draft]) => draft.mayDiffer).map(([roomID]) => roomID);
  for (const roomID of new Set([...leftDrafts.rooms(), ...waiting.keys(), ...unsettled]))
    void compareAfterOutage(roomID, waiting.get(roomID));
}

/** The one keeper of each chat's draft, whether or not the chat has a composer. */
export const roomDrafts = {
  /** Answers the way to stop. */
  start(): () => void {
    const stops = [
      route(eventBus, {
        [APP_EVENTS.DRAFT]: handleServerDraft,
        [APP_EVENTS.NEW_LOCAL_MESSAGE]: ({ roomID, localID }: MessageRecord) =>
          find(roomID)?.handleLocalMessage(localID),
        [APP_EVENTS.NEW_MESSAGE]: handleEcho,
        [APP_EVENTS.DELETE_DRAFT_MESSAGE]: handleDeletion,
        [APP_EVENTS.DELETE_ROOM]: forgetRoom,
      }),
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
    for (const [roomID, draft] of byRoom) if (draft.isSettled) byRoom.delete(roomID);
    chat.injectDraftObj();
    const draft = new RoomDraft(chat);
    byRoom.set(chat.roomID ?? '', draft);
    return draft;
  },
};
