interface Player {
  pause(): void;
}

/** Weak, so that a closed viewer goes with its video. */
let playing: WeakRef<Player> | undefined;

/**
 * What the user listens to has the sound to itself: clips, videos and the test of a loudspeaker take turns. Whoever
 * starts takes it, already while the file loads. Calls and signals stand outside.
 */
export function takeSound(player: Player): void {
  const earlier = playing?.deref();
  playing = new WeakRef(player);
  if (earlier !== player) earlier?.pause();
}

/** For a call. Nothing plays on by itself afterwards. */
export function pauseSound(): void {
  playing?.deref()?.pause();
}
