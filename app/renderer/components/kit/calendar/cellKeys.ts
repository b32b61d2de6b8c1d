import type { KeyboardEvent } from 'react';
import { takeFocus } from '../../focus';

/** The arrow keys walk over a grid's cells. Tab visits only one of them. */
export function walkCells(event: KeyboardEvent<HTMLElement>, columns: number): void {
  const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[event.key];
  if (!step) return;
  event.preventDefault();
  const cells = [...(event.currentTarget.parentElement?.querySelectorAll<HTMLElement>('button') ?? [])];
  takeFocus(cells[cells.indexOf(event.currentTarget) + step]);
}
