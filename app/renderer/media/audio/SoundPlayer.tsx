/*
 * Offers the parts of a player's controls as React components that read the one store and act on
 * it. The caller says through its props whether its clip is the loaded one; only then do the timer
 * and the track follow the playback. Pausing and seeking go straight to the store, while starting
 * is left to the caller.
 */
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { IconButton } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { useDateTimeFormat } from '../../core/i18n';
import { mediaTexts } from '../mediaTexts';
import styles from './SoundPlayer.module.css';
import { SoundPlayerStore } from './SoundPlayerStore';
import { seekByKey } from './seekByKey';

function Frame({ children, className }: { children?: ReactNode; className?: string }) {
  return <div className={clsx(styles.container, className)}>{children}</div>;
}

/**
 * Pausing needs no source, as there is one player; which clip to start is known only to the
 * caller, hence onPlay.
 */
function Button({ isPlaying, onPlay, className }: { isPlaying: boolean; onPlay(): void; className?: string }) {
  const { t } = mediaTexts();
  return (
    <IconButton
      className={clsx(styles.button, isPlaying ? styles.pause : styles.play, className)}
      aria-label={t(isPlaying ? 'pause' : 'play')}
      onClick={() => (isPlaying ? SoundPlayerStore.getState().pause() : onPlay())}
    >
      {isPlaying ? <Icon.Pause /> : <Icon.Play />}
    </IconButton>
  );
}

function Name({ name }: { name?: string }) {
  return name ? <div className={styles.name}>{name}</div> : null;
}

function Timer({ totalSeconds, isActive, isPlaying }: { totalSeconds: number; isActive: boolean; isPlaying: boolean }) {
  const { formatSecondDuration } = useDateTimeFormat();
  // Whole seconds of the loaded clip only: the timers of other clips sleep through its ticks.
  const seconds = SoundPlayerStore(({ currentTime }) => (isActive ? Math.floor(currentTime) : totalSeconds));
  // A total that is not a finite number is shown as 0.
  return (
    <span className={clsx(styles.timer, isPlaying ? styles.playing : styles.default)}>
      {formatSecondDuration(Number.isFinite(seconds) ? seconds : 0)}
    </span>
  );
}

function Bar() {
  const { t } = mediaTexts();
  // This value changes with nearly every tick, so the subscription sits in the component that
  // draws it.
  const percent = SoundPlayerStore.use.percent();
  return (
    <div
      className={styles.track}
      role="slider"
      tabIndex={0}
      aria-label={t('position')}
      aria-valuenow={Math.round(percent)}
      onClick={({ currentTarget, clientX }) => SoundPlayerStore.getState().updateTime(currentTarget, clientX)}
      onKeyDown={seekByKey}
    >
      <div className={styles.bar}>
        <div className={styles.progress} style={{ width: `${percent}%` }} />
        <div className={styles.thumb} style={{ left: `calc(${percent}% - 4.5px)` }} />
      </div>
    </div>
  );
}

/**
 * An inactive clip mounts no bar and so has no subscription to the percentage, nor a slider that
 * would move another clip.
 */
function Track({ isActive }: { isActive: boolean }) {
  return isActive ? <Bar /> : null;
}

/** The pieces from which a component builds its controls over the page's one player. */
export const SoundPlayer = Object.assign(Frame, { Button, Name, Timer, Track });
