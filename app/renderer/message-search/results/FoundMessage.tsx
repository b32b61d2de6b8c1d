/*
 * Draws one search result as a button with the sender's avatar, name, date and a line of text.
 * `useShownParts` works out these parts, for sound records and for placeholders alike, so the row
 * itself need not tell them apart. For a sound record `Content` picks the texts by message type,
 * and `Line` shortens them around the keyword and marks the hit.
 */
import type { ReactNode } from 'react';
import { AVATAR_SIZE } from '../../components/kit/basics';
import { Skeleton } from '../../components/kit/lists';
import { AvatarContainer } from '../../components/kit/resources';
import { SHORT_LINE, splitAtHit, stripText, textWithHit } from '../../core/helpers';
import { localizationManager, useDateTimeFormat } from '../../core/i18n';
import { Attachment } from '../../messages';
import {
  ATTACHMENT_TYPE,
  type AttachmentType,
  MESSAGE_TYPE,
  MessageSearchStore,
  useGetAttachmentType,
} from '../../records/messages';
import { messageSearchTexts } from '../messageSearchTexts';
import {
  type FoundChatMessage,
  MESSAGE_VALIDATION_ERROR_TYPE,
  type SearchResult,
  transformInvalidMessageDataToSimpleMessageData,
} from './foundMessages';

/** Beside its icon a text has less room. */
const ICON_LETTERS = 3;

/** Shows why the message was found. By its sender or its day alone, that is the beginning. */
function Line({ type, texts }: { type?: AttachmentType; texts: (string | undefined)[] }) {
  // A search by sender or date alone has no keyword, and an empty one stands in for it.
  const keyword = MessageSearchStore.use.keyword() ?? '';
  const text = stripText(textWithHit(texts, keyword), keyword, type ? SHORT_LINE - ICON_LETTERS : SHORT_LINE);
  // Without a hit `splitAtHit` may give nothing, and then the whole text becomes `before`. For the
  // keyword 'far' in 'Far away', the marked part is 'Far' and ' away' follows it. If no text is
  // left at all, an attachment shows the title of its type instead.
  const { before = text, hit, after } = splitAtHit(text, keyword) ?? {};
  return (
    <span className="found-message__line">
      {type && <Attachment.Icon type={type} iconProps={{ size: 16 }} />}
      <span className="message-search__text">
        {before}
        {hit && <span className="text--search">{hit}</span>}
        {after}
        {!text && type && <Attachment.Title type={type} />}
      </span>
    </span>
  );
}

function Content({ found }: { found: FoundChatMessage }) {
  // Called before the switch, even for types that don't use it, because a hook must run on every
  // render.
  const attachmentType = useGetAttachmentType(found);
  const { type, message, file, nerloDocument } = found;
  // For files and documents both the name and the message text are handed over, name first, so the
  // line can show a hit from either. A type without a case keeps its row, with sender and date but
  // no line.
  switch (type) {
    case MESSAGE_TYPE.TEXT:
      return <Line texts={[message]} />;
    case MESSAGE_TYPE.FILE:
      return <Line type={attachmentType} texts={[file?.originalName, message]} />;
    case MESSAGE_TYPE.NERLODOCUMENT:
      return <Line type={attachmentType} texts={[nerloDocument?.name, message]} />;
    case MESSAGE_TYPE.LOCATION:
      return <Line type={ATTACHMENT_TYPE.LOCATION} texts={[message]} />;
    default:
      return null;
  }
}

function useShownParts(message: SearchResult): { name?: string; avatar?: string; date?: string; content: ReactNode } {
  const { t } = messageSearchTexts();
  const { formatDate } = useDateTimeFormat();
  // Only placeholders have `errorType`, so its absence marks a sound record and narrows the type.
  if (!('errorType' in message)) {
    return { ...message.user, date: formatDate(message.created), content: <Content found={message} /> };
  }
  const { user, created } = transformInvalidMessageDataToSimpleMessageData(message);
  // Compared with undefined, so that a timestamp of 0 is still formatted.
  const date = created === undefined ? undefined : formatDate(created);
  if (message.errorType === MESSAGE_VALIDATION_ERROR_TYPE.UNKNOWN_MESSAGE_TYPE) {
    // The record was refused for its type, so the sender and date may well be readable and are
    // shown without substitutes.
    return { ...user, date, content: <Line texts={[t('unsupported-found-chat-message')]} /> };
  }
  const content = <Line texts={[t('invalid-found-chat-message')]} />;
  // `name` comes after the spread in order to override it, and `||` replaces an empty name as well
  // as a missing one.
  return { ...user, name: user.name || localizationManager.get('unknown-user'), date: date ?? '--', content };
}

interface FoundMessageProps {
  message: SearchResult;
  isCurrent: boolean;
  onSelect(message: SearchResult): void;
}

export function FoundMessage({ message, isCurrent, onSelect }: FoundMessageProps) {
  const { name, avatar, date, content } = useShownParts(message);
  return (
    <li>
      <button
        type="button"
        className="message-search__row found-message"
        aria-current={isCurrent || undefined}
        onClick={() => onSelect(message)}
      >
        <AvatarContainer src={avatar} size={AVATAR_SIZE.LG} aria-hidden />
        <span className="message-search__lines">
          <span className="found-message__head">
            <span className="message-search__text message-search__name">{name}</span>
            <span className="found-message__date">{date}</span>
          </span>
          {content}
        </span>
      </button>
    </li>
  );
}

// Hangs on the component so that the list can draw it in the same layout as a real row.
FoundMessage.Skeleton = () => (
  <div className="message-search__row found-message--skeleton" aria-hidden="true">
    <Skeleton.Circle className="message-search__circle" />
    <div className="message-search__lines">
      <div className="found-message__head">
        <Skeleton.Line />
        <Skeleton.Line className="found-message__date" />
      </div>
      <Skeleton.Line />
    </div>
  </div>
);
