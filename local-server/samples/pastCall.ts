import { saveCall } from '../call-history/storedCalls';
import { CALL_STATUS, DIRECTION } from '../calls/Conference';
import type { Chat } from '../chats/Chat';
import { type CallSnapshot, randomId, type ServerState } from '../core';

const AUDIO = 1;
const VIDEO = 2;
const PICK_UP_MS = 4000;

interface PastCall {
  byId: string;
  /** Those who were rung, without the caller. */
  rungIds: string[];
  /** Of these, who came. Without any the call was missed, or refused. */
  cameIds: string[];
  isRefused?: boolean;
  isVideo?: boolean;
  callType?: string;
  beginTime: number;
  endTime: number;
}

/** Writes a call that is over into the history of everybody who was in it or rung. */
export function keepPastCall(state: ServerState, { roomID, chatType, chatId }: Chat, call: PastCall): void {
  const { byId, rungIds, cameIds, beginTime: created, endTime: ended } = call;
  const { incoming, outgoing } = DIRECTION;
  const absent = { status: call.isRefused ? CALL_STATUS.rejected : CALL_STATUS.missed, ended };
  const present = (started: number) => ({ status: CALL_STATUS.finished, started, ended });
  const came = new Set(cameIds);
  const users: CallSnapshot['users'] = [
    {
      id: byId,
      typeDirection: outgoing,
      ...(came.size > 0 ? present(created) : { status: CALL_STATUS.missed, ended }),
    },
    ...rungIds.map((id, index) => ({
      id,
      typeDirection: incoming,
      ...(came.has(id) ? present(Math.min(created + PICK_UP_MS * (index + 1), ended)) : absent),
    })),
  ];
  saveCall(state, {
    ...{ id: randomId(), roomID, typeUnion: chatType, targetId: chatId, created, ended, users, userInitiate: byId },
    callType: call.callType ?? 'regular_call',
    typeMedia: call.isVideo ? VIDEO : AUDIO,
  });
}
