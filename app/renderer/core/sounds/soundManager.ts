import { log as pageLog, type WebLogger } from '../logging';
import { NamedSounds } from './NamedSounds';

const SOUNDS = [
  { name: 'notification', loop: false },
  { name: 'startCall', loop: false },
  { name: 'finishCall', loop: false },
  { name: 'ringtone', loop: true },
] as const;

type SoundName = (typeof SOUNDS)[number]['name'];

/** The page's one sound player. Before `init` it is silent. */
export class SoundManager {
  readonly config = SOUNDS;
  private log = pageLog;
  private player?: NamedSounds<SoundName>;
  /** A looping sound is in here from the moment it has loaded. */
  private readonly loops = new Map<SoundName, { isPlaying: boolean }>();
  /** A call may ring already when the page opens. It is heard as soon as that can be. */
  private readonly awaited = new Set<SoundName>();

  init(log: WebLogger, path = 'assets/sounds/'): void {
    this.log = log;
    this.player = new NamedSounds({
      sounds: this.config,
      path,
      volume: 1,
      onLoaded: (name) => {
        if (this._isLooped(name)) this.loops.set(name, { isPlaying: false });
        if (this.awaited.delete(name)) this._playLooped(name);
      },
      onEnded: (name) => {
        if (!this._isLooped(name) || this.loops.get(name)?.isPlaying) return;
        this.log.debug(`Fallback "${name}" sound stopping`);
        this.player?.stop(name);
      },
    });
  }

  notification(): void {
    this.log.debug('Playing notification sound');
    this.player?.play('notification');
  }

  startStartCall(): void {
    this.log.debug('Playing the call start sound');
    this.player?.play('startCall');
  }

  startFinishCall(): void {
    this.log.debug('Playing the call finish sound');
    this.player?.play('finishCall');
  }

  startRingtone(): void {
    this.log.debug('Playing ringtone sound');
    this._playLooped('ringtone');
  }

  /** While the ringtone does not play, this stops every other sound. */
  stopRingtone(): void {
    this.log.debug('Stopping ringtone sound');
    this._stopLooped('ringtone');
  }

  private _isLooped(name: SoundName): boolean {
    return this.config.some((sound) => sound.name === name && sound.loop);
  }

  private _playLooped(name: SoundName): void {
    const loop = this.loops.get(name);
    if (!loop) this.awaited.add(name);
    if (!loop || loop.isPlaying) return;
    loop.isPlaying = true;
    this.player?.play(name);
  }

  private _stopLooped(name: SoundName): void {
    this.awaited.delete(name);
    const loop = this.loops.get(name);
    if (loop?.isPlaying) {
      loop.isPlaying = false;
      this.player?.stop(name);
    } else {
      for (const sound of this.config) this.player?.stop(sound.name);
    }
  }
}

export const soundManager = new SoundManager();

declare module '../injector' {
  interface PageServices {
    'sound.manager': SoundManager;
  }
}
