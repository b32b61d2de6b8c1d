import { createSelectorsModule, createStoreModule } from '../../../shared/stores';
import { pageReload } from '../../core/connectivity';
import { log } from '../../core/logging';
import { takeSound } from '../../core/sounds';
import { isSameClip, type SoundSource } from './soundSource';
import { tellOfFailure } from './tellOfFailure';

interface Playback {
  soundSource: SoundSource | null;
  audio: HTMLAudioElement | null;
  /** Seconds; 0 while the length is unknown. */
  duration: number;
  currentTime: number;
  percent: number;
  isPlaying: boolean;
  isEnded: boolean;
  isSmallView: boolean;
}

export interface SoundPlayerState extends Playback {
  play(source: SoundSource): void;
  pause(): void;
  stop(): void;
  /** Seeks to the place of a pointer on a bar. */
  updateTime(bar: Element, clientX: number): void;
  seek(seconds: number): void;
  isSameSound(source: SoundSource): boolean;
  setSmallView(isSmallView: boolean): void;
  /** At the end of a session. */
  reset(): void;
}

const EMPTY: Playback = {
  soundSource: null,
  audio: null,
  duration: 0,
  currentTime: 0,
  percent: 0,
  isPlaying: false,
  isEnded: false,
  isSmallView: false,
};

const store = createStoreModule<SoundPlayerState>(
  (set, get) => {
    let listeners: AbortController | undefined;
    /** A start takes time. A pause that comes meanwhile, for a call say, must still hold when the clip is ready. */
    let isWanted = false;
    const player = { pause: () => get().pause() };

    async function start(audio: HTMLAudioElement): Promise<void> {
      try {
        // An element that has ended starts from the beginning by itself.
        await audio.play();
        if (get().audio === audio && !audio.paused) set({ isPlaying: true, isEnded: false });
      } catch (error) {
        // A pause overtook the start, or the element's own error has been logged.
        const isKnown = audio.error || (error instanceof DOMException && error.name === 'AbortError');
        if (!isKnown) log.error('A sound clip could not be started', error);
      }
    }

    function takePosition({ currentTime }: HTMLAudioElement): void {
      const { duration } = get();
      set({ currentTime, percent: duration > 0 ? Math.min(100, (currentTime / duration) * 100) : 0 });
    }

    function load(source: SoundSource): void {
      const audio = new Audio(source.soundPath);
      listeners = new AbortController();
      const { signal } = listeners;
      const on = (name: string, listener: () => void) => audio.addEventListener(name, listener, { signal });

      on('timeupdate', () => takePosition(audio));
      // A recording that was written as a stream has no length until it has been played through.
      on('durationchange', () => set({ duration: Number.isFinite(audio.duration) ? audio.duration : 0 }));
      on('loadedmetadata', () => isWanted && start(audio));
      on('ended', () => set({ isPlaying: false, isEnded: true }));
      // The keyboard's media keys go straight to the element.
      on('play', () => takeSound(player));
      on('pause', () => !audio.ended && audio.paused && set({ isPlaying: false }));
      on('playing', () => !audio.paused && set({ isPlaying: true, isEnded: false }));
      on('error', () => {
        log.error('A sound clip could not be played', audio.error?.message);
        set({ isPlaying: false });
        if (isWanted) tellOfFailure();
      });
      set({ audio, soundSource: source });
    }

    return {
      ...EMPTY,

      play(source) {
        const { audio, isSameSound, stop } = get();
        takeSound(player);
        if (audio && !audio.error && isSameSound(source)) {
          isWanted = true;
          void start(audio);
          return;
        }
        stop();
        isWanted = true;
        load(source);
      },

      pause() {
        const { audio } = get();
        if (!audio) return;
        isWanted = false;
        audio.pause();
        set({ isPlaying: false });
      },

      stop() {
        const { audio } = get();
        if (!audio) return;
        listeners?.abort();
        audio.pause();
        // Without this the element would keep its connection and its decoder until it is collected.
        audio.removeAttribute('src');
        audio.load();
        set(EMPTY);
      },

      updateTime(bar, clientX) {
        const { left, width } = bar.getBoundingClientRect();
        if (width > 0) get().seek(((clientX - left) / width) * get().duration);
      },

      seek(seconds) {
        const { audio, duration } = get();
        if (!audio || duration === 0) return;
        audio.currentTime = Math.min(Math.max(seconds, 0), duration);
        takePosition(audio);
      },

      isSameSound(source) {
        const { soundSource } = get();
        return soundSource !== null && isSameClip(soundSource, source);
      },

      setSmallView(isSmallView) {
        if (isSmallView !== get().isSmallView) set({ isSmallView });
      },

      reset: () => get().stop(),
    };
  },
  { name: 'SoundPlayerStore' },
);

const holdReload = pageReload.createHold();

/** A reload would end the clip, and its place would be lost. One that has failed begins anew anyway. */
store.subscribe(({ audio, isEnded }) => holdReload(Boolean(audio && !audio.error && !isEnded)));

/** The page's one player. It owns the one element that plays. */
export const SoundPlayerStore = createSelectorsModule(store);
