/** It is the background that keeps the camera off: without it, the camera may work. */
export class EffectFailure extends Error {
  override readonly name = 'EffectFailure';

  constructor(cause: unknown) {
    super(cause instanceof Error ? cause.message : String(cause), { cause });
  }
}
