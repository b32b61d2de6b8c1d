import clsx from 'clsx';
import { createElement, useEffect, useRef, useState } from 'react';
import { log } from '../../../core/logging';
import { mayBePainted } from '../../../core/pictures';
import { takeSound } from '../../../core/sounds';
import { takeFocus } from '../../focus';
import { kitTexts } from '../kitTexts';
import { loadVideoControls } from './loadVideoControls';
import styles from './VideoPlayer.module.css';

const CONTROLS = [
  'media-play-button',
  'media-time-display',
  'media-time-range',
  'media-duration-display',
  'media-mute-button',
  'media-volume-range',
  'media-playback-rate-button',
  'media-fullscreen-button',
];

interface VideoPlayerProps {
  src: string;
  type?: string;
  poster?: string;
  isHidden?: boolean;
  /** Starts by itself and takes the keys. */
  isAutoPlay?: boolean;
  className?: string;
  /** The video's size and length are known. */
  onLoad?: () => void;
  onError?: () => void;
}

/** No event comes before a poster is painted: whether the page may paint it is found out by another way. */
function usePoster(address: string | undefined): string | undefined {
  const [poster, setPoster] = useState<string>();
  useEffect(() => {
    if (!address) return undefined;
    const picture = Object.assign(new Image(), { src: address });
    picture.onload = async () => {
      if ((await mayBePainted(picture)) && picture.onload) setPoster(address);
    };
    return () => {
      picture.onload = null;
    };
  }, [address]);
  return poster;
}

function Player({ src, type, poster, isHidden, isAutoPlay, className, onLoad, onError }: VideoPlayerProps) {
  const { t } = kitTexts();
  const controllerRef = useRef<HTMLElement>(null);
  const videoRef = useRef<HTMLVideoElement>(null);
  const [hasControls, setHasControls] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);

  useEffect(() => {
    loadVideoControls().then(
      () => setHasControls(true),
      (error) => log.error('The video controls could not be loaded', error),
    );
    const video = videoRef.current;
    if (video?.autoplay) takeSound(video);
    return () => {
      if (!video || video.isConnected) return;
      // Without a source the element lets go of its connection and its decoder at once.
      video.replaceChildren();
      video.load();
    };
  }, []);

  useEffect(() => {
    if (isAutoPlay && !isHidden) takeFocus(controllerRef.current, { from: document.body, preventScroll: true });
  }, [isAutoPlay, isHidden]);

  const video = (
    // biome-ignore lint/a11y/useMediaCaption: videos sent in a chat come without captions
    <video
      ref={videoRef}
      slot="media"
      playsInline
      autoPlay={isAutoPlay}
      preload="auto"
      poster={usePoster(poster)}
      onPlay={({ currentTarget }) => takeSound(currentTarget)}
      onLoadedMetadata={() => onLoad?.()}
      onError={() => {
        setHasFailed(true);
        onError?.();
      }}
    >
      {/* The engine turns down some types by name although it plays their content: the second source tries anyway. */}
      {type && <source src={src} type={type} onError={(event) => event.stopPropagation()} />}
      <source src={src} />
    </video>
  );
  const bar = createElement(
    'media-control-bar',
    null,
    CONTROLS.map((name) => createElement(name, { key: name })),
  );
  // Volume and muting are not kept: the next video would start silent, for no reason that the user remembers.
  const controller = { ref: controllerRef, tabIndex: -1, novolumepref: '', nomutedpref: '', hidden: hasFailed };

  return (
    <div className={clsx(styles.video, isHidden && styles.isHidden, className)} data-theme="dark">
      {createElement('media-controller', controller, video, hasControls && bar)}
      {hasFailed && <p role="alert">{t('video-failed')}</p>}
    </div>
  );
}

/** A video with controls in the page's look and language. Each source gets a player of its own. */
export function VideoPlayer(props: VideoPlayerProps) {
  return <Player key={props.src} {...props} />;
}
