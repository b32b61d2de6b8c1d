import type { ComponentProps, ReactNode } from 'react';
import { styledElement } from '../styledElement';
import styles from './VirtualList.module.css';

interface BodyProps {
  /** Where the first rendered item begins, in pixels from the top of the whole list. */
  start: number;
  totalSize: number;
  isVisible?: boolean;
  children?: ReactNode;
}

function Body({ start, totalSize, isVisible = true, children }: BodyProps) {
  if (!isVisible) return null;
  return (
    <div className={styles.virtualListRelative} style={{ height: totalSize }}>
      <div className={styles.virtualListChildren} style={{ transform: `translateY(${start}px)` }}>
        {children}
      </div>
    </div>
  );
}

function Item({ index, ...rest }: ComponentProps<'div'> & { index: number }) {
  return <div data-index={index} {...rest} />;
}

/** The frame of a list whose caller decides which rows are in the page. `VirtualRows` does that for plain lists. */
export const VirtualList = Object.assign(styledElement('div', styles.root), { Body, Item });
