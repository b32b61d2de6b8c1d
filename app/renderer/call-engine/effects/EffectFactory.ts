import { type EffectRecord, EffectType } from '../../records/settings';
import type { AbstractEffect } from './AbstractEffect';
import { NoopEffect } from './NoopEffect';

interface BackgroundProvider {
  /** The source of a picture that the user uploaded. */
  get(id: string): string | undefined;
}

export class EffectFactory {
  constructor(readonly backgroundProvider: BackgroundProvider) {}

  async getEffect({ type }: EffectRecord): Promise<AbstractEffect> {
    if (type === EffectType.Noop) return new NoopEffect();
    throw new Error(`${type} is not defined`);
  }
}
