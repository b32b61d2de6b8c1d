/*
 * Holds the bodies of the different kinds of message. Each component passes its message and a
 * shape to MessageTemplate and gives it the fragments for its content as children, so author,
 * reply, status and reactions are handled there. Where a kind can have a caption, the caption
 * fragment comes after the content. Pictures and videos also open a modal when clicked.
 */
import { type FileMessage, useMediaImageModal, useMediaVideoModal } from '../../../media';
import type { LocalUserMessage } from '../../../records/messages';
import { MessageFragmentContact } from '../contact/MessageFragmentContact';
import { MessageFragmentAudio, MessageFragmentFile, MessageFragmentNerloDocument } from '../fragments/files';
import { MessageFragmentCaption } from '../fragments/MessageFragmentText';
import {
  MessageFragmentImage,
  MessageFragmentLocation,
  MessageFragmentSticker,
  MessageFragmentVideo,
} from '../fragments/pictures';
import { MessageTemplate } from './MessageTemplate';

/**
 * No shape is given, so the template's default 'text' applies. The caption fragment is the whole
 * body here and takes its props from the spread message.
 */
export function MessageText({ messageData }: { messageData: LocalUserMessage<'TEXT'> }) {
  return (
    <MessageTemplate messageData={messageData}>
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * The shape asks for a tile, but the template grants that class only while the message has no
 * words, so a caption below the file changes the bubble's look.
 */
export function MessageFile({ messageData }: { messageData: LocalUserMessage<'FILE'> }) {
  return (
    <MessageTemplate messageData={messageData} shape="tile">
      <MessageFragmentFile file={messageData.file} />
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * Takes the same path as a file, with the player fragment in place of the file fragment; the
 * caption decides about the tile class here too.
 */
export function MessageAudio({ messageData }: { messageData: LocalUserMessage<'AUDIO'> }) {
  return (
    <MessageTemplate messageData={messageData} shape="tile">
      <MessageFragmentAudio audio={messageData.audio} />
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * The document is handed to its fragment as one object, while the caption reads the message's own
 * fields.
 */
export function MessageNerloDocument({ messageData }: { messageData: LocalUserMessage<'NERLODOCUMENT'> }) {
  return (
    <MessageTemplate messageData={messageData} shape="tile">
      <MessageFragmentNerloDocument nerloDocument={messageData.nerloDocument} />
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * Has no caption fragment, and the contact's fields are spread into props, so their names must
 * match those the fragment expects.
 */
export function MessageContact({ messageData }: { messageData: LocalUserMessage<'CONTACT'> }) {
  return (
    <MessageTemplate messageData={messageData} shape="tile">
      <MessageFragmentContact {...messageData.contact} />
    </MessageTemplate>
  );
}

/**
 * The modal receives originMessage, not the messageData that is drawn here. The cast to
 * FileMessage is not checked when the code runs, so it rests on an image message having a file
 * message as its origin.
 */
export function MessageImage({ messageData }: { messageData: LocalUserMessage<'IMAGE'> }) {
  const { openModal } = useMediaImageModal();
  return (
    <MessageTemplate messageData={messageData} shape="picture">
      <MessageFragmentImage
        image={messageData.image}
        onClick={() => openModal(messageData.originMessage as FileMessage)}
      />
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * Works as the image does but with the video modal's own hook; originMessage is read at the click,
 * from the props of the latest render.
 */
export function MessageVideo({ messageData }: { messageData: LocalUserMessage<'VIDEO'> }) {
  const { openModal } = useMediaVideoModal();
  return (
    <MessageTemplate messageData={messageData} shape="picture">
      <MessageFragmentVideo
        video={messageData.video}
        onClick={() => openModal(messageData.originMessage as FileMessage)}
      />
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * Shares the picture frame with images and videos but passes no click handler, so what a click
 * does is left to the fragment.
 */
export function MessageLocation({ messageData }: { messageData: LocalUserMessage<'LOCATION'> }) {
  return (
    <MessageTemplate messageData={messageData} shape="picture">
      <MessageFragmentLocation location={messageData.location} />
      <MessageFragmentCaption {...messageData} />
    </MessageTemplate>
  );
}

/**
 * The 'sticker' shape makes the template put time and reactions below the bubble. Only the source
 * address is passed on, and no caption is drawn.
 */
export function MessageSticker({ messageData }: { messageData: LocalUserMessage<'STICKER'> }) {
  return (
    <MessageTemplate messageData={messageData} shape="sticker">
      <MessageFragmentSticker stickerUrl={messageData.sticker.src} />
    </MessageTemplate>
  );
}
