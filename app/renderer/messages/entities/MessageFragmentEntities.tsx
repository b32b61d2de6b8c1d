/*
 * Turns the intervals of a formatted text into React nodes. The intervals are grouped into blocks,
 * every run in a block becomes text nodes, and these are wrapped once for each entity that covers
 * the run. Mentions and hashtags take their click handlers from the message context, and a hashtag
 * also reads the active chat, so both need these providers above them.
 */
import clsx from 'clsx';
import { Fragment, type MouseEvent, type PropsWithChildren, type ReactNode } from 'react';
import { LINK_TARGETS, Link } from '../../components/kit/basics';
import { inBlocks, toTextNodes } from '../../core/helpers';
import { useActiveChatContext } from '../../records/chats';
import { ENTITY_TYPE, type IntervalEntity, type TextInterval } from '../../records/messages';
import { useMessageContext } from './MessageContext';
import '../bodies/text.css';

function Mention({ userId, children }: PropsWithChildren<Pick<IntervalEntity, 'userId'>>) {
  const { openUserProfile } = useMessageContext();
  const className = clsx('text--highlight mention', !userId && 'disabled');
  // Without a user id there is no profile to open, so the name is a plain span and takes no click.
  if (!userId) return <span className={className}>{children}</span>;
  return (
    <Link className={className} onClick={() => openUserProfile(userId)}>
      {children}
    </Link>
  );
}

function HashTag({ tag, children }: PropsWithChildren<{ tag: string }>) {
  const { onHashTagClick } = useMessageContext();
  const { chatType = 0, roomID: roomId = '', chatId: _id = '' } = useActiveChatContext().chat;
  const search = (event: MouseEvent) => {
    // The link's "#" would otherwise change the page's address, and the click would go on to the
    // handlers around the message.
    event.preventDefault();
    event.stopPropagation();
    if (tag) onHashTagClick(true, tag, { chatType, roomId, _id });
  };
  return (
    <Link href="#" onClick={search}>
      {children}
    </Link>
  );
}

/**
 * An empty, null or undefined address leaves the content as it is, without a link around it.
 */
function linked(content: ReactNode, href: string | null | undefined): ReactNode {
  if (!href) return content;
  return (
    <Link href={href} target={LINK_TARGETS.BLANK}>
      {content}
    </Link>
  );
}

function wrap(content: ReactNode, entity: IntervalEntity): ReactNode {
  switch (entity.type) {
    case ENTITY_TYPE.MENTION:
      return <Mention userId={entity.userId}>{content}</Mention>;
    case ENTITY_TYPE.HASH_TAG:
      return <HashTag tag={entity.tag}>{content}</HashTag>;
    case ENTITY_TYPE.URL:
      return linked(content, entity.href);
    case ENTITY_TYPE.TEXT_URL:
      return linked(content, entity.url);
    case ENTITY_TYPE.BOLD:
      return <b>{content}</b>;
    case ENTITY_TYPE.ITALIC:
      return <em>{content}</em>;
    case ENTITY_TYPE.UNDERLINE:
      return <u>{content}</u>;
    case ENTITY_TYPE.STRIKE:
      return <s>{content}</s>;
    // A type without a case of its own, such as PHONE, keeps its text and gets no tag.
    default:
      return content;
  }
}

/**
 * The first entity ends up innermost: italic, then bold around "c" gives a b element with an em
 * inside.
 */
const draw = (run: TextInterval) => (
  <Fragment key={run.start}>{run.entities.reduce<ReactNode>(wrap, toTextNodes(run))}</Fragment>
);

/** A formatted text as components. Inside ".message__message-text" it looks like a bubble's. */
export function MessageFragmentEntities({ intervals }: { intervals: readonly TextInterval[] }) {
  const blocks = inBlocks(intervals);
  // pop also takes the last block out of the array, so the map below sees only those before it. A
  // text of one block thus gets no span at all.
  const last = blocks.pop();
  return (
    <>
      {blocks.map((runs) => (
        <span key={runs[0]?.start} className="text-block">
          {runs.map(draw)}
        </span>
      ))}
      {last?.map(draw)}
    </>
  );
}
