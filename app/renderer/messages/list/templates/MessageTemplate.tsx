/*
 * Lays out a message from a person: avatar, bubble, author, reply, forward block, the body given
 * as children, and the time with its status. The shape and the message's own fields are first
 * turned into a few flags. These decide which footer holds the status, where the reaction chips go
 * and which classes the bubble gets.
 */
import clsx from 'clsx';
import type { PropsWithChildren } from 'react';
import { AvailabilityFeaturesStore } from '../../../connection/system';
import { MessageFragmentReactions } from '../../../reactions';
import type { LocalUserMessage } from '../../../records/messages';
import { textDirection } from '../../bubble/textDirection';
import { useMessageContext } from '../../entities/MessageContext';
import { MessageFragmentAvatar, MessageFragmentUserName } from '../fragments/author';
import { MessageFragmentForwardBlock } from '../fragments/MessageFragmentForwardBlock';
import { MessageFragmentGoToMessage } from '../fragments/MessageFragmentGoToMessage';
import { MessageFragmentReplied } from '../fragments/MessageFragmentReplied';
import { MessageFragmentStatus } from '../fragments/MessageFragmentStatus';
import { MessageTemplateBubble as Bubble } from '../frames/MessageTemplateBubble';
import { MessageTemplateFooter as Footer } from '../frames/MessageTemplateFooter';
import { useMessageContextMenu } from '../menu/useMessageContextMenu';

/**
 * `children` is the body alone; what surrounds it is worked out from messageData and `shape`, so a
 * new kind of message needs no layout of its own.
 */
interface TemplateProps extends PropsWithChildren {
  messageData: LocalUserMessage;
  /** A picture fills its bubble, a tile has the time at its side, a sticker needs no bubble. */
  shape?: 'text' | 'picture' | 'tile' | 'sticker';
}

function wordsOf(message: LocalUserMessage): string {
  // Not all kinds have this field, hence the `in` test. Parts such as "Hel" and "lo" are joined to
  // "Hello"; a missing or null text gives an empty string, which the tile class relies on.
  const text = 'formattedMessageText' in message ? message.formattedMessageText : null;
  return text?.map(({ substring }) => substring).join('') ?? '';
}

/** The layout that all messages of people share; `children` is the body. */
export function MessageTemplate({ messageData, shape = 'text', children }: TemplateProps) {
  const { _id, created, messageStatus, messageReplied, messageForwarded, reactions, originMessage } = messageData;
  const { toggleMessageReaction } = useMessageContext();
  const { openMessageContextMenu } = useMessageContextMenu();
  const { isReactionsAvailable } = AvailabilityFeaturesStore.use.featuresAvailability();

  const words = wordsOf(messageData);
  const isSticker = shape === 'sticker';
  // A message without bubbleOptions counts as having a footer; it is bare just when the field is
  // there and its hasFooter is falsy.
  const isBarePicture = 'bubbleOptions' in messageData && !messageData.bubbleOptions.hasFooter;
  // For a plain text both other flags are false, so this is true and the status goes into the
  // default footer, not placed absolutely.
  const hasFooter = !isSticker && !isBarePicture;
  const status = <MessageFragmentStatus created={created} messageStatus={messageStatus} isAbsolute={!hasFooter} />;
  // Boolean matters here: with an empty list, a bare `length` would be 0, and React would print
  // that as text. The result also tells the footer whether there are reactions.
  const chips = isReactionsAvailable && Boolean(reactions?.length) && (
    <MessageFragmentReactions.Wrapper>
      <MessageFragmentReactions messageId={_id} reactions={reactions} toggleMessageReaction={toggleMessageReaction} />
    </MessageFragmentReactions.Wrapper>
  );
  // A file without words gets the tile class; the same file with a caption does not. A sticker
  // that replies to something keeps the bubble's look, since the quoted message is drawn inside
  // it.
  const look = clsx(
    shape === 'picture' && 'message__babble--framed',
    shape === 'tile' && !words && 'message__babble--tile',
    isSticker && !messageReplied && 'message--sticker',
  );

  // For a bare picture the status stays inside the bubble, in the absolute footer, while the chips
  // follow below it. A sticker has both below the bubble.
  return (
    <Bubble.Wrapper>
      <MessageFragmentAvatar avatarSrc={originMessage.user?.avatar?.picture?.nameOnServer} />
      <Bubble.VerticalSpacing>
        <Bubble id={_id} className={look} onContextMenu={(x, y) => openMessageContextMenu(x, y, messageData)}>
          <MessageFragmentUserName.Header user={originMessage.user} />
          <MessageFragmentReplied messageReplied={messageReplied} />
          <MessageFragmentForwardBlock messageForwarded={messageForwarded}>
            <div className="message__text" dir={textDirection(words)}>
              <div className="message-forward__item">{children}</div>
              {hasFooter && (
                <Footer.Default hasReactions={Boolean(chips)}>
                  {chips}
                  {status}
                </Footer.Default>
              )}
              {isBarePicture && <Footer.Absolute>{status}</Footer.Absolute>}
            </div>
          </MessageFragmentForwardBlock>
        </Bubble>
        {isBarePicture && chips}
        {isSticker && (
          <Footer.Static>
            {chips}
            {status}
          </Footer.Static>
        )}
      </Bubble.VerticalSpacing>
      <MessageFragmentGoToMessage messageId={_id} />
    </Bubble.Wrapper>
  );
}
