/*
 * Reserves a frame of known size for a picture and shows a skeleton in it while loading. The parts
 * attached to it, from timer to download link, are laid over the media by the caller as children.
 * A frame within a forward block gets an extra style, which it learns from context.
 */
import clsx from 'clsx';
import type { CSSProperties, PropsWithChildren } from 'react';
import { LINK_TARGETS, Link } from '../../../components/kit/basics';
import { Icon } from '../../../components/kit/icons';
import { Skeleton } from '../../../components/kit/lists';
import { useIsForward } from '../fragments/forwardMarker';
import { messageTexts } from '../messageTexts';
import styles from './MessageTemplateMediaWrapper.module.css';

interface MediaWrapperProps extends PropsWithChildren {
  width: number;
  height: number;
  /**
   * The caller owns this flag; the frame does not watch its children for load events.
   */
  isLoading: boolean;
}

/** Has its size before its picture has come, so that no row moves. */
export function MessageTemplateMediaWrapper({ width, height, isLoading, children }: MediaWrapperProps) {
  // React adds no px to custom properties, so a width of 300 arrives as a bare --width of 300 and
  // the stylesheet has to make a length of it.
  const size = { '--width': Number(width), '--height': Number(height) } as CSSProperties;
  // The children are drawn during loading too, because an img has to be mounted to report that it
  // has loaded.
  return (
    <div dir="ltr">
      <div className={clsx(styles.frame, useIsForward() && styles.forward)} style={size} aria-busy={isLoading}>
        {isLoading && <Skeleton.Default className={styles.loader} />}
        {children}
      </div>
    </div>
  );
}

MessageTemplateMediaWrapper.Hint = ({ children }: PropsWithChildren) => <div className={styles.hint}>{children}</div>;

MessageTemplateMediaWrapper.Timer = ({ children }: PropsWithChildren) => (
  <span className={styles.timer}>{children}</span>
);

// size is a finished text, already formatted by the caller.
MessageTemplateMediaWrapper.MetaList = ({ name, size }: { name: string; size: string }) => (
  <span className={styles.metaList}>
    <span className={styles.name}>{name}</span>
    <span>{size}</span>
  </span>
);

// Written as a named function since it calls a hook.
MessageTemplateMediaWrapper.Download = function Download(props: {
  name: string;
  downloadUrl: string;
  isVisible: boolean;
}) {
  const { t } = messageTexts();
  // Hiding is decided here, after the hook, so callers can pass the flag and always render the
  // component.
  if (!props.isVisible) return null;
  return (
    <Link
      className={styles.download}
      href={props.downloadUrl}
      download={props.name}
      target={LINK_TARGETS.BLANK}
      title={t('download')}
      draggable={false}
    >
      <Icon.Download />
    </Link>
  );
};
