/** A message that has gone, by either name of its id. Not every notice tells the chat. */
export interface Deletion {
  messageID?: string;
  _id?: string;
  /** Names the unconfirmed copy of a message that did arrive and has been deleted since. */
  localID?: string;
  roomID?: string;
  mimeType?: string;
}

export function deletedId({ messageID, _id }: Deletion): string | undefined {
  return messageID ?? _id;
}
