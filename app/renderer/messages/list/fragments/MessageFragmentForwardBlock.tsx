/*
 * Puts a header with the first author and the sending time above a forwarded message. Its children
 * are wrapped in ForwardProvider, so that captions and media frames deep inside can tell that they
 * are forwarded without a prop.
 */
import type { PropsWithChildren } from 'react';
import { useDateTimeFormat } from '../../../core/i18n';
import type { MessageForwarded } from '../../../records/messages';
import { messageTexts } from '../messageTexts';
import { MessageFragmentUserName } from './author';
import { ForwardProvider } from './forwardMarker';

export function MessageFragmentForwardBlock({
  messageForwarded,
  children,
}: PropsWithChildren<{ messageForwarded: MessageForwarded | null }>) {
  const { t } = messageTexts();
  const { formatDate, formatTime } = useDateTimeFormat();
  // This return must stay below the hooks, which React needs in the same order at each render.
  if (!messageForwarded) return children;
  const { forwardFromUser, forwardFromCreatedAt: sentAt } = messageForwarded;
  return (
    <ForwardProvider value={true}>
      <div className="message-forward__header">
        {t('forwarded-from')} <MessageFragmentUserName user={forwardFromUser} />{' '}
        <span className="message-forward__time">{`${formatDate(sentAt)} ${formatTime(sentAt)}`}</span>
      </div>
      {children}
    </ForwardProvider>
  );
}
