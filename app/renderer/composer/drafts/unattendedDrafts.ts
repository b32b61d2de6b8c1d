import { omit } from 'underscore';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { log } from '../../core/logging';
import { ChatModel, type Draft } from '../../records/chats';
import { route } from '../../records/living';
import type { MessageRecord } from '../../records/messages';
import { keptTexts, leftDrafts } from './keptTexts';
import { gistOf } from './PushedDrafts';
import { unfinishedWork } from './unfinishedWork';

interface Guarded {
  chat: ChatModel;
  draftMessage?: Draft | null;
  /** While one of our pushes is on its way, what the server says of the draft is older. */
  unansweredPushes: number;
  isPushDue?: boolean;
}

const guarded = new Map<unknown, Guarded>();

/** A draft as it is pushed: the server hands it back with whole messages. */
export const withoutRecords = (draft: Draft): Draft => omit(draft, 'repliedMessage', 'forwardMessage');

function handleServerDraft({ roomID = '', draftMessage }: { roomID?: string; draftMessage?: Draft | null } = {}): void {
  if (draftMessage && keptTexts.get(roomID)?.message === draftMessage.message) keptTexts.drop(roomID);
  const entry = guarded.get(roomID);
  if (!entry) return;
  if (entry.unansweredPushes === 0) entry.draftMessage = draftMessage;
  else if (draftMessage) entry.unansweredPushes -= 1;
}

/** A moment later, so that the draft reaches the server behind the message. */
function pushAgain({ roomID }: MessageRecord): void {
  const entry = guarded.get(roomID);
  if (!entry?.draftMessage || entry.isPushDue) return;
  const { chat, draftMessage } = entry;
  entry.isPushDue = true;
  queueMicrotask(() => {
    entry.isPushDue = false;
    entry.unansweredPushes += 1;
    chat.set({ draftMessage });
    socketIOManager.emit('draft', { roomID, draftMessage: withoutRecords(draftMessage) });
  });
}

/** Unless another device has written something else there meanwhile. */
async function endLeftDraft(roomID: string): Promise<void> {
  const chat = new ChatModel({ roomID });
  try {
    await chat.fetch();
    chat.injectDraftObj();
    const left = leftDrafts.get(roomID);
    const draft = chat.get('draftMessage');
    leftDrafts.drop(roomID);
    const isOurs = draft && left?.gists.includes(gistOf(draft));
    if (isOurs && !left?.isReplaced) socketIOManager.emit('draft', { roomID, draftMessage: null });
  } finally {
    chat.release();
  }
}

function endLeftDrafts(): void {
  for (const roomID of leftDrafts.rooms())
    endLeftDraft(roomID).catch(() => log.error('A sent draft stays until the next connection'));
}

/** A turn later, when the chat has closed if it was open. */
function forgetRoom({ roomID = '' }: { roomID?: string } = {}): void {
  setTimeout(() => unfinishedWork.drop(roomID));
}

function forgetAll(): void {
  guarded.clear();
  unfinishedWork.clear();
}

/**
 * What drafts need while their chat has no composer. A kept text goes once the server has handed it back. And as the
 * server ends a draft for any message, a guarded one is pushed again behind a late upload or a forward's comment.
 */
export const unattendedDrafts = {
  /** Answers the way to stop. */
  start(): () => void {
    const stops = [
      route(eventBus, {
        [APP_EVENTS.DRAFT]: handleServerDraft,
        [APP_EVENTS.NEW_LOCAL_MESSAGE]: pushAgain,
        [APP_EVENTS.DELETE_ROOM]: forgetRoom,
      }),
      route(channel('socket-channel'), { [APP_EVENTS.SOCKET_CONNECT]: endLeftDrafts }),
      loginUserManager.onSessionEnd(forgetAll),
      forgetAll,
    ];
    return () => {
      for (const stop of stops) stop();
    };
  },

  guard(chat: ChatModel): void {
    guarded.set(chat.roomID, { chat, draftMessage: chat.get('draftMessage'), unansweredPushes: 0 });
  },

  /** The chat has a composer again. */
  handBack(roomID: string): void {
    guarded.delete(roomID);
  },
};
