/*
 * Draws the player for the clip held in `SoundPlayerStore`, and nothing while there is none. What
 * it shows comes from the store, and its buttons call the store's `play` and `stop`, so it keeps
 * no state of its own.
 */
import clsx from 'clsx';
import { IconButton } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { mediaTexts } from '../mediaTexts';
import styles from './AudioPlayer.module.css';
import { SoundPlayer } from './SoundPlayer';
import { SoundPlayerStore } from './SoundPlayerStore';

/** The loaded clip in the page's header, where it stays through every change of chat. */
export function AudioPlayer() {
  const { t } = mediaTexts();
  const source = SoundPlayerStore.use.soundSource();
  const isPlaying = SoundPlayerStore.use.isPlaying();
  const isSmallView = SoundPlayerStore.use.isSmallView();
  const duration = SoundPlayerStore.use.duration();
  // The error sits on the audio element, so it is read anew when the store changes, not at the
  // moment the element sets it.
  const hasFailed = SoundPlayerStore(({ audio }) => Boolean(audio?.error));
  // Taken without subscribing, as they are called and not shown.
  const { play, stop } = SoundPlayerStore.getState();
  // This return stands below the hooks, since React needs them called in the same order on each
  // render.
  if (!source) return null;

  return (
    <section aria-label={t('player')}>
      <SoundPlayer className={clsx(styles.player, isSmallView ? styles.small : styles.default)}>
        <SoundPlayer.Button className={styles.button} isPlaying={isPlaying} onPlay={() => play(source)} />
        <div className={styles.meta}>
          {!isSmallView && <SoundPlayer.Name name={source.soundName} />}
          <div className={styles.track}>
            {!hasFailed && <SoundPlayer.Timer isActive isPlaying={isPlaying} totalSeconds={duration} />}
            <SoundPlayer.Track isActive />
          </div>
        </div>
        <IconButton className={styles.close} aria-label={t('closePlayer')} onClick={stop}>
          <Icon.Close />
        </IconButton>
      </SoundPlayer>
    </section>
  );
}
