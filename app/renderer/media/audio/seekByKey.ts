import { SoundPlayerStore } from './SoundPlayerStore';

const STEP_SECONDS = 5;

/** The keys of a slider, for the bar of the loaded clip. */
export function seekByKey(event: { key: string; preventDefault(): void }): void {
  const { currentTime, duration, seek } = SoundPlayerStore.getState();
  const targets: Record<string, number> = {
    ArrowLeft: currentTime - STEP_SECONDS,
    ArrowRight: currentTime + STEP_SECONDS,
    Home: 0,
    End: duration,
  };
  const target = targets[event.key];
  if (target === undefined) return;
  event.preventDefault();
  seek(target);
}
