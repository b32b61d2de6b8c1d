/*
 * Draws the outer frame of a message: a wrapper that sets side and spacing from the message
 * context, the bubble itself with its context menu, and a container for what stands below the
 * bubble.
 */
import clsx from 'clsx';
import type { MouseEvent, PropsWithChildren } from 'react';
import { useMessageContext } from '../../entities/MessageContext';
import '../../bubble/bubble.css';
import '../../bodies/bodies.css';
import styles from './frames.module.css';

interface BubbleProps extends PropsWithChildren {
  id: string;
  className?: string;
  /**
   * The coordinates are those of the mouse event in the viewport, without the scroll offset.
   */
  onContextMenu?(x: number, y: number): void;
}

export function MessageTemplateBubble({ id, className, onContextMenu, children }: BubbleProps) {
  // React passes events up the component tree even out of a portal, whereas contains follows the
  // real DOM. An early return leaves the browser's default action in place.
  const openMenu = (event: MouseEvent) => {
    // The events of a card's modal pass through here too.
    if (!onContextMenu || !event.currentTarget.contains(event.target as Node)) return;
    event.preventDefault();
    onContextMenu(event.clientX, event.clientY);
  };
  // With a menu handler tabIndex is 0 and the bubble can take the keyboard focus; without one it
  // is undefined and the attribute is left out.
  return (
    <article
      id={id}
      className={clsx('message__babble', styles.bubble, className)}
      tabIndex={onContextMenu && 0}
      onContextMenu={openMenu}
    >
      {children}
    </article>
  );
}

MessageTemplateBubble.Wrapper = function Wrapper({ children }: PropsWithChildren) {
  // direction serves both as a key of the CSS module and as the ending of a global class, so its
  // values must match the names in both stylesheets.
  const { direction, isWrapperHasSpacing } = useMessageContext();
  const look = clsx(styles.bubbleWrapper, styles[direction], isWrapperHasSpacing && styles.hasSpacing);
  return <div className={clsx('message', `message--${direction}`, look)}>{children}</div>;
};

/** The bubble with what stands below it. */
MessageTemplateBubble.VerticalSpacing = ({ children }: PropsWithChildren) => (
  <div className={styles.verticalSpacing}>{children}</div>
);
