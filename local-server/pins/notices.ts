import type { ServerState } from '../core';
import { findMessageFor } from '../messages/Message';

/** What the notice of a pin tells of its messages. It is looked up when sent, so that no deleted text lives on in it. */
export function pinnedInNotice(state: ServerState, readerId: string, ids: string[]) {
  if (ids.length > 1)
    return { messages: ids.map((id) => ({ id, deleted: Number(!findMessageFor(state, readerId, id)) })) };
  const { type, message, entities, file, nerloDocument } = findMessageFor(state, readerId, ids[0])?.content ?? {};
  return { message: { _id: ids[0], type, message, entities, file, nerloDocument, isDeleted: Number(!type) } };
}
