import type { PropsWithChildren } from 'react';
import { Icon } from '../../../components/kit/icons';
import type { UnshowableMessage } from '../../../records/messages';
import { MessageFragmentAvatar, MessageFragmentUserName } from '../fragments/author';
import styles from '../fragments/fragments.module.css';
import { MessageFragmentForwardBlock } from '../fragments/MessageFragmentForwardBlock';
import { MessageFragmentGoToMessage } from '../fragments/MessageFragmentGoToMessage';
import { MessageFragmentStatus } from '../fragments/MessageFragmentStatus';
import { MessageFragmentText } from '../fragments/MessageFragmentText';
import { MessageTemplateBubble as Bubble } from '../frames/MessageTemplateBubble';
import { MessageTemplateDocument as Document } from '../frames/MessageTemplateDocument';
import { MessageTemplateFooter as Footer } from '../frames/MessageTemplateFooter';
import { messageTexts } from '../messageTexts';

/**
 * These messages carry their author in userData, where the ordinary template reads
 * originMessage.user.
 */
interface PlaceholderProps {
  messageData: UnshowableMessage;
}

/** It has no menu: all that can be done is to go to the message. */
function Placeholder({
  messageData,
  className,
  children,
}: PropsWithChildren<PlaceholderProps & { className?: string }>) {
  // userData is read without a check, so it must be present; its avatar and picture may be
  // missing, and the avatar fragment then gets undefined as its source.
  const { _id, created, userData, messageForwarded } = messageData;
  return (
    <Bubble.Wrapper>
      <MessageFragmentAvatar avatarSrc={userData.avatar?.picture?.nameOnServer} />
      <Bubble.VerticalSpacing>
        <Bubble id={_id} className={className}>
          <MessageFragmentUserName.Header user={userData.userName} />
          <MessageFragmentForwardBlock messageForwarded={messageForwarded}>
            <div className="message__text">
              <div className="message-forward__item">{children}</div>
              <Footer.Default>
                <MessageFragmentStatus created={created} />
              </Footer.Default>
            </div>
          </MessageFragmentForwardBlock>
        </Bubble>
      </Bubble.VerticalSpacing>
      <MessageFragmentGoToMessage messageId={_id} />
    </Bubble.Wrapper>
  );
}

/**
 * A forwarded message passes false for isBasicUnsupported and any other passes true. The text is
 * looked up during rendering, not once when the module loads.
 */
export function MessageUnsupported({ messageData }: PlaceholderProps) {
  return (
    <Placeholder messageData={messageData}>
      <MessageFragmentText isBasicUnsupported={!messageData.messageForwarded}>
        {messageTexts().t('message-not-supported')}
      </MessageFragmentText>
    </Placeholder>
  );
}

/**
 * The tile class reaches the bubble through the frame's className; the unsupported notice passes
 * none and so keeps the plain bubble.
 */
export function MessageInvalid({ messageData }: PlaceholderProps) {
  return (
    <Placeholder messageData={messageData} className="message__babble--tile">
      <Document>
        <Icon.FallbackPhoto className={styles.preview} />
        <span className={styles.unsupported}>{messageTexts().t('message-not-valid')}</span>
      </Document>
    </Placeholder>
  );
}
