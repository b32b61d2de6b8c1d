import { found, type ServerState } from '../core';
import { MESSAGE_TYPE, type Written } from '../messages/content';
import { addDocument, KINDS } from './documents';

export interface SampleContent {
  text?: string;
  hasReadLink?: boolean;
}

/** Makes a document of the kind that its extension names, and gives the message that would share it. */
export function sampleDocument(
  state: ServerState,
  ownerId: string,
  roomID: string,
  name: string,
  content?: SampleContent,
): Written {
  const { mimeType } = found(
    Object.values(KINDS).find(({ extension }) => name.endsWith(extension)),
    'Kind',
  );
  return {
    type: MESSAGE_TYPE.document,
    nerloDocument: addDocument(state, { ownerId, roomID, name, mimeType, ...content }),
  };
}
