/*
 * Draws the pressable frame of a chip, with a skeleton beside its content while that loads. Clicks
 * are heard by a native listener on the button, not by a React handler.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { Skeleton } from '../../components/kit/lists';
import './chips.css';

export interface ReactionButtonProps {
  isMine: boolean;
  isLoading?: boolean;
  disabled?: boolean;
  onClick(): void;
  children: ReactNode;
}

export function ReactionButton({ isMine, isLoading, disabled, onClick, children }: ReactionButtonProps) {
  return (
    <button
      type="button"
      aria-pressed={isMine}
      aria-busy={isLoading || undefined}
      disabled={disabled}
      className={clsx('message__reaction', isMine && 'message__reaction--my-reaction')}
      // The message's view listens below the page's one root, so the click is stopped before it gets there.
      ref={(button) => {
        // The listener keeps the `onClick` of its own render, so the cleanup has to remove exactly
        // this function before a newer one is attached, or one click would call both.
        const handleClick = (event: Event) => {
          event.stopPropagation();
          onClick();
        };
        button?.addEventListener('click', handleClick);
        return () => button?.removeEventListener('click', handleClick);
      }}
    >
      {children}
      {isLoading && <Skeleton.Default className="message__reaction-skeleton" />}
    </button>
  );
}
