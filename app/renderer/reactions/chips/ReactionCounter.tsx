/*
 * Draws what is inside a chip: an emoji or a picture, followed by the shortened count.
 * `ReactionCounter` picks the content from the type, while callers that track loading themselves
 * build it and use `ReactionCounterNew` directly. Wherever there is nothing to show, the sticker
 * icon takes its place.
 */
import clsx from 'clsx';
import type { ComponentProps, ReactNode } from 'react';
import { Icon } from '../../components/kit/icons';
import { PublicResourceImg, useLostPicture } from '../../components/kit/resources';
import { addressOnServer, REACTION_TYPE } from '../../records/messages';
import { counterText } from './counterText';
import './chips.css';

const Fallback = () => <Icon.Sticker className="reaction-counter__custom" />;

/** A reaction's own picture, fetched through the page's client. */
export function ReactionPicture({ path, className }: { path?: string | null; className: string }) {
  const [isLost, lose] = useLostPicture();
  if (!path || isLost) return <Icon.Sticker className={className} />;
  const src = addressOnServer(path);
  return <PublicResourceImg src={src} alt="custom-reaction" className={className} onError={lose} />;
}

export function ReactionCounterNew({
  count,
  content,
  className,
}: {
  count: number;
  content: ReactNode;
  className?: string;
}) {
  // The count is shortened by `counterText`, so 1250 reads 1.2K.
  return (
    <span className={clsx('reaction-counter', className)}>
      {content}
      <span className="reaction-counter__counter">{counterText(count)}</span>
    </span>
  );
}

ReactionCounterNew.Fallback = Fallback;

ReactionCounterNew.Emoji = ({ emoji }: { emoji?: string | null }) =>
  emoji ? <span className="reaction-counter__emoji">{emoji}</span> : <Fallback />;

// Leaves load and error handling to the caller, unlike `ReactionPicture`, which swaps in the icon
// by itself. The caller's props are spread first, so they cannot replace the address or the class.
ReactionCounterNew.Custom = ({
  path,
  ...rest
}: { path: string } & Pick<ComponentProps<'img'>, 'onLoad' | 'onError'>) => (
  <img
    {...rest}
    src={addressOnServer(path)}
    alt="custom-reaction"
    draggable={false}
    className="reaction-counter__custom"
  />
);

interface ReactionCounterProps {
  counter: number;
  type?: string;
  emoji?: string | null;
  path?: string | null;
  className?: string;
}

/**
 * Any type other than custom, an unknown one included, is drawn as an emoji and so ends as the
 * sticker icon when it has none.
 */
export function ReactionCounter({ counter, type = REACTION_TYPE.EMOJI, emoji, path, className }: ReactionCounterProps) {
  const content =
    type === REACTION_TYPE.CUSTOM ? (
      <ReactionPicture path={path} className="reaction-counter__custom" />
    ) : (
      <ReactionCounterNew.Emoji emoji={emoji} />
    );
  return <ReactionCounterNew count={counter} content={content} className={className} />;
}
