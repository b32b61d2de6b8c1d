/*
 * The bar under an open photo or video: who sent it and when, its place among the others, and the
 * tools for its message. Author and tools wait for the message, and the counter waits for the
 * record, so the bar can be drawn while either is loading. Pressing a tool button closes the
 * viewer, then the drawer if the viewer's kind asks for it, and then acts on the message.
 */
import clsx from 'clsx';
import { AvatarContainer } from '../../components/kit/resources';
import { useDateTimeFormat } from '../../core/i18n';
import { useMessageDelete, useMessageForward, useMessageGoTo, useMessageReply } from '../../message-actions';
import { ActiveChatStore } from '../../records/chats';
import { downloadLink, filePath } from '../../records/messages';
import { drawnIcon } from './drawnIcon';
import type { Viewer } from './useViewer';
import type { FileMessage } from './viewerStores';
import { viewerTexts } from './viewerTexts';

/**
 * These names double as translation keys. Downloading is not among them: it is a link and leaves
 * the viewer open.
 */
type ViewerTool = 'goToMessage' | 'replyMessage' | 'forwardMessage' | 'deleteMessage';

export interface ViewerFooterProps {
  viewer: Viewer;
  /** "Photo" or "Video". */
  kindName: string;
  /**
   * Takes effect just when the pinned messages drawer is open at the moment of the press.
   */
  toolsThatCloseDrawer: readonly ViewerTool[];
}

function FooterUser({ message: { user, created } }: { message: FileMessage }) {
  const { formatDate, formatTime } = useDateTimeFormat();
  const avatarName = user.avatar?.thumbnail?.nameOnServer;
  return (
    <>
      {avatarName && <AvatarContainer src={avatarName} className="media-view__avatar" />}
      <div className="media-view__byline">
        <div className="media-view__name">{user.name}</div>
        <div className="media-view__date">{`${formatDate(created)} ${formatTime(created, { fullFormat: true })}`}</div>
      </div>
    </>
  );
}

/**
 * A read-only chat loses reply and delete, a safe chat loses download and forward. With both flags
 * on, going to the message is the one tool left.
 */
function Actions({
  viewer,
  message,
  toolsThatCloseDrawer,
}: Omit<ViewerFooterProps, 'kindName'> & { message: FileMessage }) {
  const { t } = viewerTexts();
  // React needs the same hooks in the same order on every render, so all four are called even when
  // their buttons are not drawn.
  const [{ goToMessageInChat }, reply, forward, askToDelete] = [
    useMessageGoTo(),
    useMessageReply(),
    useMessageForward(),
    useMessageDelete(),
  ];
  // `name` builds the file's address, and without it there is no link. `originalName` is what the
  // saved file is called.
  const { name, originalName } = message.file.file;
  const looks = (text: string, icon: string) => ({
    className: clsx('media-view__tool', icon === 'delete' && 'media-view__tool--danger'),
    'aria-label': text,
    'data-melbo-title': text,
    ...drawnIcon(icon, 'dropMenu'),
  });

  const button = (tool: ViewerTool, icon: string, act: () => void) => {
    // The drawer's state is read at the press and not at render, so the toggle cannot reopen a
    // drawer that was closed in the meantime. The action comes last, when the viewer has been told
    // to close.
    const press = () => {
      viewer.closeModal();
      const { isPinnedMessagesDrawerOpen, togglePinnedMessageDrawer } = ActiveChatStore.getState();
      if (isPinnedMessagesDrawerOpen && toolsThatCloseDrawer.includes(tool)) togglePinnedMessageDrawer();
      act();
    };
    return <button type="button" {...looks(t(tool), icon)} onClick={press} />;
  };

  return (
    <>
      {button('goToMessage', 'go-to-message', () => goToMessageInChat(message._id))}
      {!viewer.isReadOnly && button('replyMessage', 'reply', () => reply(message))}
      {!viewer.isSafeChat && name && (
        <a
          {...looks(t('download'), 'download')}
          href={downloadLink(filePath(name), originalName)}
          download={originalName}
          draggable={false}
        />
      )}
      {!viewer.isSafeChat && button('forwardMessage', 'forward', () => forward(message))}
      {!viewer.isReadOnly && button('deleteMessage', 'delete', () => askToDelete(message))}
    </>
  );
}

export function ViewerFooter({ kindName, ...props }: ViewerFooterProps) {
  const { t } = viewerTexts();
  const { message, record } = props.viewer;
  // Without a record both values are undefined and the counter stays empty.
  const { position, totalCount } = record ?? {};
  // The status element itself stays in the page while empty, so that screen readers can announce
  // the text when it changes, for example to "Photo 2 of 3".
  return (
    <div className="media-view__bar">
      <div className="media-view__author">{message && <FooterUser message={message} />}</div>
      <div className="media-view__counter" role="status">
        {position && totalCount ? t('counter', { kind: kindName, position, totalCount }) : ''}
      </div>
      <div className="media-view__tools">{message && <Actions {...props} message={message} />}</div>
    </div>
  );
}
