import { MessageModel } from './MessageModel';

/** For whoever still needs a message when the history has released its own record. The copy is the caller's to release. */
export const copyOf = (message: MessageModel) => new MessageModel({ ...message.attributes, selected: false });
