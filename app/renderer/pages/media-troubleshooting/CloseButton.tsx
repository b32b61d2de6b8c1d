/*
 * Shows the close glyph as a button that is named by a translation from the host. What closing
 * means is left to `onClick`.
 */
import clsx from 'clsx';
import type { CSSProperties } from 'react';
import { mainProcessTranslationService } from '../kit';
import { CloseIcon } from './icons';

interface CloseButtonProps {
  onClick(): void;
  width?: number;
  height?: number;
  className?: string;
  /**
   * Merged last, so it can override the size and the zero padding.
   */
  style?: CSSProperties;
}

export function CloseButton({ onClick, width = 14, height = 14, className, style }: CloseButtonProps) {
  // Null at the first rendering, and the title is then left out.
  const name = mainProcessTranslationService.getTranslation('release-notes-window-close');
  return (
    <button
      type="button"
      className={clsx('ui-icon-button', className)}
      style={{ width, height, padding: 0, ...style }}
      title={name ?? undefined}
      onClick={onClick}
    >
      <CloseIcon />
    </button>
  );
}
