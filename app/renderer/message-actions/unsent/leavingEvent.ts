import { type ClientEvent, FORWARD_EVENT, SEND_EVENT } from '../../connection/socket';
import type { ForwardPayload, MessagePayload } from '../outgoing/OutgoingMessage';

export type Payload = MessagePayload | ForwardPayload;

interface Forward {
  roomID: string;
  messageId: string[];
  localID: string[];
}

/** All that is forwarded to a chat in one go is one event, and the server takes all of it or nothing. */
export function forwardEvent(payloads: ForwardPayload[]): ClientEvent {
  const payload: Forward = {
    roomID: payloads[0]?.roomID ?? '',
    messageId: payloads.map(({ messageId }) => messageId),
    localID: payloads.map(({ localID }) => localID),
  };
  return { name: FORWARD_EVENT, payload };
}

/** By which a single message leaves. */
export function leavingEvent(payload: Payload): ClientEvent {
  return 'messageId' in payload ? forwardEvent([payload]) : { name: SEND_EVENT, payload };
}

/** The local ids of the messages that leave by the event. */
export function localIdsIn({ name, payload }: ClientEvent): string[] {
  if (name !== SEND_EVENT && name !== FORWARD_EVENT) return [];
  return [(payload as MessagePayload | Forward | undefined)?.localID ?? []].flat();
}

/** What is left of the event without one of its messages. */
export function withoutMessage({ name, payload }: ClientEvent, withdrawnId: string): ClientEvent[] {
  if (name !== FORWARD_EVENT) return [];
  const { roomID, messageId, localID } = payload as Forward;
  const all = localID.map((id, index) => ({ roomID, messageId: messageId[index] as string, localID: id }));
  const others = all.filter((each) => each.localID !== withdrawnId);
  return others.length > 0 ? [forwardEvent(others)] : [];
}
