/*
 * Provides the frame and the cells that both pickers are built from. The frame moves the focus
 * between cells by arrow keys and puts it inside when the picker opens; while a loader is given,
 * it stands in for the cells. The cells only report clicks, and what a click means is up to the
 * picker.
 */
import clsx from 'clsx';
import { type KeyboardEvent, type PropsWithChildren, type ReactNode, type Ref, useEffect, useRef } from 'react';
import { takeFocus } from '../../components/focus';
import { Icon } from '../../components/kit/icons';
import { reactionTexts } from '../reactionTexts';
import './picker.css';

/**
 * Has to match the number of cells in a row on screen, since the up and down arrows jump by it.
 */
const COLUMNS = 6;

const STEP_OF_KEY = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
  ['ArrowUp', -COLUMNS],
  ['ArrowDown', COLUMNS],
]);

/**
 * Cells are counted in document order: from index 1 the down arrow leads to 7. Past either end
 * there is no cell, so the focus stays and the event goes on untouched to the handlers outside.
 */
function walkCells(event: KeyboardEvent<HTMLElement>): void {
  const step = STEP_OF_KEY.get(event.key);
  const cells = [...event.currentTarget.querySelectorAll('button')];
  const next = step && cells[cells.indexOf(event.target as HTMLButtonElement) + step];
  if (!next) return;
  event.preventDefault();
  event.stopPropagation();
  takeFocus(next);
}

interface PickerFrameProps {
  isOpen: boolean;
  /** Stands in place of the cells. */
  loader?: ReactNode;
  sentinelRef: Ref<HTMLDivElement>;
}

/** The strip that both pickers are: one row, or a grid that scrolls. */
export function PickerFrame({ isOpen, loader, sentinelRef, children }: PropsWithChildren<PickerFrameProps>) {
  const frame = useRef<HTMLFieldSetElement>(null);
  const hasCells = !loader;

  // The see-more cell had the focus, and is gone.
  useEffect(() => {
    // Runs at opening and again when the cells replace the loader. Until there are cells the frame
    // itself takes the focus, which its `tabIndex` of -1 allows.
    if (isOpen) takeFocus(hasCells ? frame.current?.querySelector('button') : frame.current, { from: frame.current });
  }, [isOpen, hasCells]);

  // The sentinel is drawn only in the open grid, after the last cell, so a collapsed strip never
  // asks for more pages.
  return (
    <fieldset
      ref={frame}
      tabIndex={-1}
      aria-label={reactionTexts().t('reactions')}
      className={clsx('reactions-select', !isOpen && 'reactions-select--collapsed')}
      onKeyDown={walkCells}
    >
      {loader || (
        <div className="reactions-select__list">
          {children}
          {isOpen && <div ref={sentinelRef} className="reactions-select__sentinel" />}
        </div>
      )}
    </fieldset>
  );
}

interface PickerCellProps {
  isMine?: boolean;
  isLoading?: boolean;
  label?: string;
  onClick(): void;
}

export function PickerCell({ isMine, isLoading, label, onClick, children }: PropsWithChildren<PickerCellProps>) {
  return (
    <button
      type="button"
      aria-label={label}
      aria-pressed={isMine}
      aria-busy={isLoading || undefined}
      className={clsx('reactions-select__item', isMine && 'reactions-select__my-marker')}
      onClick={(event) => {
        // Keeps the click from the React handlers of whatever surrounds the picker.
        event.stopPropagation();
        onClick();
      }}
    >
      {children}
    </button>
  );
}

export function SeeMoreCell({ onClick }: { onClick(): void }) {
  return (
    <PickerCell label={reactionTexts().t('see-more')} onClick={onClick}>
      <Icon.SeeMore className="reactions-select__see-more-icon" />
    </PickerCell>
  );
}
