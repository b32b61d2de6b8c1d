/*
 * Draws the text of a message and the previews of the links in it. The caption reads the forward
 * flag from context and passes it on to the previews.
 */
import clsx from 'clsx';
import type { PropsWithChildren } from 'react';
import { MessageFragmentMetaData } from '../../../link-previews';
import type { LinkedText } from '../../../records/messages';
import { MessageFragmentEntities } from '../../entities/MessageFragmentEntities';
import { useIsForward } from './forwardMarker';
import styles from './fragments.module.css';

export function MessageFragmentText({
  children,
  isBasicUnsupported,
}: PropsWithChildren<{ isBasicUnsupported?: boolean }>) {
  // Empty content returns null, so a caption without text leaves no empty span behind.
  if (!children) return null;
  return <span className={clsx('message__message-text', isBasicUnsupported && styles.unsupported)}>{children}</span>;
}

/** What a message says, alone or below its attachment. */
export function MessageFragmentCaption({ formattedMessageText, metadataUrls }: Partial<LinkedText>) {
  // The flag is true below a forward block and false elsewhere.
  const isForward = useIsForward();
  return (
    <>
      <MessageFragmentText>
        {formattedMessageText && <MessageFragmentEntities intervals={formattedMessageText} />}
      </MessageFragmentText>
      {metadataUrls?.length ? <MessageFragmentMetaData metadataUrls={metadataUrls} isForward={isForward} /> : null}
    </>
  );
}
