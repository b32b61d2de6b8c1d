import clsx from 'clsx';
import { type AnimationEvent, type ReactNode, useId, useState } from 'react';
import { IconButton } from '../basics';
import { CHEVRON_DIRECTION, Icon } from '../icons';
import { kitTexts } from '../kitTexts';
import { DialogWrapper } from './DialogWrapper';
import styles from './dialog.module.css';

interface DialogDrawerProps {
  isVisible: boolean;
  onGoBack?: () => void;
  title?: ReactNode;
  className?: string;
  children?: ReactNode;
}

/** Slides over its positioned container. Shown again while it slides out, it comes back with its content intact. */
export function DialogDrawer({ isVisible, onGoBack, title, className, children }: DialogDrawerProps) {
  const { t } = kitTexts();
  const titleId = useId();
  const [isMounted, setMounted] = useState(isVisible);
  if (isVisible && !isMounted) setMounted(true);
  if (!isMounted) return null;

  const handleAnimationEnd = (event: AnimationEvent) => {
    if (!isVisible && event.target === event.currentTarget) setMounted(false);
  };

  return (
    <DialogWrapper
      aria-labelledby={titleId}
      className={clsx(styles.drawer, className, isVisible ? styles.open : styles.close)}
      inert={!isVisible}
      onAnimationEnd={handleAnimationEnd}
    >
      <DialogWrapper.Header className={styles.drawerHeader}>
        <IconButton className={styles.backBtn} aria-label={t('back')} onClick={() => onGoBack?.()}>
          <Icon.Chevron direction={CHEVRON_DIRECTION.LEFT} />
        </IconButton>
        <span id={titleId} className={styles.title}>
          {title}
        </span>
      </DialogWrapper.Header>
      {children}
    </DialogWrapper>
  );
}
