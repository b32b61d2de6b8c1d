interface Sound<Name extends string = string> {
  name: Name;
  loop: boolean;
}

interface PlayerSetup<Name extends string> {
  sounds: readonly Sound<Name>[];
  path: string;
  volume: number;
  onLoaded(name: Name): void;
  /** A looping sound reports the end of every round. */
  onEnded(name: Name): void;
}

const FORMATS = { mp3: 'audio/mpeg', ogg: 'audio/ogg', mp4: 'audio/mp4', aac: 'audio/aac' };

/** Loads sounds ahead and plays them by name. One that loads in no format stays silent. */
export class NamedSounds<Name extends string> {
  private readonly elements = new Map<Name, HTMLAudioElement>();

  constructor({ sounds, path, volume, onLoaded, onEnded }: PlayerSetup<Name>) {
    for (const { name, loop } of sounds) {
      const audio = Object.assign(new Audio(), { preload: 'auto', loop, volume });
      // The engine takes the first source that it can play and that loads.
      for (const [extension, type] of Object.entries(FORMATS)) {
        audio.append(Object.assign(document.createElement('source'), { src: `${path}${name}.${extension}`, type }));
      }
      audio.addEventListener('canplaythrough', () => onLoaded(name), { once: true });
      // A loop never ends: it seeks back to its beginning while it plays.
      audio.addEventListener(loop ? 'seeked' : 'ended', () => (!loop || !audio.paused) && onEnded(name));
      this.elements.set(name, audio);
    }
  }

  /** From the beginning, also while it still plays. */
  play(name: Name): void {
    const audio = this.elements.get(name);
    if (!audio) return;
    audio.currentTime = 0;
    // Fails when the file is missing or a stop comes first: neither is the caller's business.
    audio.play().catch(() => {});
  }

  stop(name: Name): void {
    this.elements.get(name)?.pause();
  }
}
