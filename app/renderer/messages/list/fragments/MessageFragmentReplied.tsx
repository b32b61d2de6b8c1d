/*
 * Draws the quote of the message that is being answered, as a link that leads to it.
 * MessageFragmentReplied sorts the cases: no quote, a deleted one, one that can't be shown, and a
 * regular one, which goes to Quoted. Quoted adds the author, the text or the kind of attachment,
 * and a small preview if there is one.
 */
import clsx from 'clsx';
import type { MouseEvent } from 'react';
import { Link } from '../../../components/kit/basics';
import { Icon } from '../../../components/kit/icons';
import { Skeleton } from '../../../components/kit/lists';
import { ATTACHMENT_TYPE, type MessageQuote, type MessageReplied } from '../../../records/messages';
import { useMessageContext } from '../../entities/MessageContext';
import '../../quotes/quotes.css';
import { messageTexts } from '../messageTexts';
import { Attachment } from './Attachment';
import { authorColor, MessageFragmentUserName } from './author';
import styles from './fragments.module.css';
import { usePicture } from './usePicture';

/**
 * Only kinds that can have a picture are listed; for the others a failed preview leaves the box
 * empty.
 */
const FALLBACKS = new Map<unknown, typeof Icon.FallbackPhoto>([
  [ATTACHMENT_TYPE.PHOTO, Icon.FallbackPhoto],
  [ATTACHMENT_TYPE.STICKER, Icon.FallbackPhoto],
  [ATTACHMENT_TYPE.VIDEO, Icon.FallbackVideo],
]);

/**
 * The image and the skeleton can be present together: the img must be in the page for its load
 * event to fire, and that event is what ends the loading state.
 */
function Preview({ preview, attachmentType }: MessageQuote) {
  const { image, isLoading, hasError } = usePicture(preview);
  const Fallback = FALLBACKS.get(attachmentType);
  return (
    <span className={styles.preview} aria-hidden="true">
      {isLoading && <Skeleton.Default className={styles.fill} />}
      {image && <img {...image} className={clsx(styles.fill, styles.cover)} alt="replieed-preview" />}
      {hasError && Fallback && <Fallback className={styles.fill} />}
    </span>
  );
}

/**
 * The kind is part of the text key, so not-valid looks up message-not-valid; a new kind needs a
 * text of that form.
 */
function Trouble({ kind }: { kind: 'deleted' | 'not-valid' | 'not-supported' }) {
  return (
    <div className="message-replied-media message-replied-media--deleted">
      <span className="message-replied-right__text">{messageTexts().t(`message-${kind}`)}</span>
    </div>
  );
}

function Quoted(quote: MessageQuote) {
  // Preview is keyed by its address, so a changed address mounts it anew and the loaded or failed
  // state of the former picture is not carried over.
  const { user, attachmentType, preview, text } = quote;
  return (
    <div className={clsx('message-replied-media', !attachmentType && 'message-replied-media--text')}>
      {preview && <Preview key={preview} {...quote} />}
      <div className="message-replied-right">
        <div className="message-replied-right__title">
          <MessageFragmentUserName user={user} isClickable={false} />
        </div>
        <div className="message-replied-right__description">
          <Attachment.Icon type={attachmentType} />
          <span className="message-replied-right__text" dir="auto">
            {text || <Attachment.Title type={attachmentType} />}
          </span>
        </div>
      </div>
    </div>
  );
}

export function MessageFragmentReplied({ messageReplied: quote }: { messageReplied: MessageReplied | null }) {
  const { onGoToMessage } = useMessageContext();
  if (!quote) return null;
  // A deleted quote is told by the presence of the key, not by its value. It is drawn without a
  // link, and the check also narrows the type for the lines below.
  if ('deleted' in quote) {
    return (
      <div className="message-replied">
        <Trouble kind="deleted" />
      </div>
    );
  }
  const follow = (event: MouseEvent) => {
    // The click stays with the quote and does not reach handlers further up.
    event.stopPropagation();
    // A quote without an id still looks like a link, but a click on it leads nowhere.
    if (quote._id) onGoToMessage(quote._id);
  };
  // If both flags are set, not-valid wins; if neither is, the value is falsy and the quote is
  // drawn in full.
  const trouble = (quote.isNotValid && 'not-valid') || (quote.isNotSupported && 'not-supported');
  return (
    <Link
      className={clsx('message-replied message-replied__message-text', styles.quote)}
      style={authorColor(quote.user)}
      onClick={follow}
    >
      {trouble ? <Trouble kind={trouble} /> : <Quoted {...quote} />}
    </Link>
  );
}
