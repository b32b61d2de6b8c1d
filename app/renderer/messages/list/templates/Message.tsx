/*
 * Chooses how one message is drawn: a lookup by the message's localType gives a component, which
 * is rendered inside an error boundary and the message context. The context value comes in as a
 * prop, so what is drawn below can read it without having it passed down.
 */
import { type ComponentType, memo } from 'react';
import { ErrorBoundary } from '../../../components/islands';
import { LOCAL_MESSAGE_TYPES, type LocalMessage } from '../../../records/messages';
import { MessageContext, type MessageContextValue } from '../../entities/MessageContext';
import * as kinds from './kinds';
import { MessageInvalid, MessageUnsupported } from './placeholders';

/**
 * The prop type `never` lets components for different message shapes share one map. The compiler
 * therefore cannot tell whether a key and its component fit together, so each pair has to be
 * matched by hand.
 */
const TEMPLATES = new Map<unknown, ComponentType<{ messageData: never }>>([
  [LOCAL_MESSAGE_TYPES.INVALID, MessageInvalid],
  [LOCAL_MESSAGE_TYPES.UNSUPPORTED, MessageUnsupported],
  [LOCAL_MESSAGE_TYPES.TEXT, kinds.MessageText],
  [LOCAL_MESSAGE_TYPES.AUDIO, kinds.MessageAudio],
  [LOCAL_MESSAGE_TYPES.IMAGE, kinds.MessageImage],
  [LOCAL_MESSAGE_TYPES.VIDEO, kinds.MessageVideo],
  [LOCAL_MESSAGE_TYPES.FILE, kinds.MessageFile],
  [LOCAL_MESSAGE_TYPES.LOCATION, kinds.MessageLocation],
  [LOCAL_MESSAGE_TYPES.CONTACT, kinds.MessageContact],
  [LOCAL_MESSAGE_TYPES.STICKER, kinds.MessageSticker],
  // Events cannot be pinned, so no screen lists one.
  [LOCAL_MESSAGE_TYPES.SERVICE, () => 'service'],
  [LOCAL_MESSAGE_TYPES.NERLODOCUMENT, kinds.MessageNerloDocument],
]);

interface MessageProps {
  messageModel: LocalMessage;
  messageContext: MessageContextValue;
}

export const Message = memo(function Message({ messageModel, messageContext }: MessageProps) {
  // A localType without an entry gives undefined, and the row then has its boundary and context
  // but no content.
  const Template = TEMPLATES.get(messageModel.localType);
  return (
    <ErrorBoundary name="Message">
      <MessageContext value={messageContext}>
        {Template && <Template messageData={messageModel as never} />}
      </MessageContext>
    </ErrorBoundary>
  );
});
