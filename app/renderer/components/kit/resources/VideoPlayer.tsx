import clsx from 'clsx';
import styles from './VideoPlayer.module.css';

export interface VideoPlayerProps {
  src: string;
  type?: string;
  poster?: string;
  isHidden?: boolean;
  className?: string;
  /** The video's size and length are known. */
  onLoad?: () => void;
  onError?: () => void;
}

export function VideoPlayer({ src, type, poster, isHidden, className, onLoad, onError }: VideoPlayerProps) {
  return (
    <div className={clsx(styles.video, isHidden && styles.isHidden, className)}>
      {/* biome-ignore lint/a11y/useMediaCaption: videos sent in a chat come without captions */}
      <video
        key={src}
        controls
        controlsList="nodownload noremoteplayback"
        playsInline
        preload="auto"
        poster={poster}
        onLoadedMetadata={() => onLoad?.()}
        onError={() => onError?.()}
      >
        {/* The engine turns down some types by name although it plays their content: the second source tries anyway. */}
        {type && <source src={src} type={type} onError={(event) => event.stopPropagation()} />}
        <source src={src} />
      </video>
    </div>
  );
}
