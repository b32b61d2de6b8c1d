import { type EffectRecord, EffectType } from '../../records/settings';
import type { AbstractEffect } from './AbstractEffect';
import { BokehEffect } from './BokehEffect';
import { ChromaKeyEffect } from './ChromaKeyEffect';
import { NoopEffect } from './NoopEffect';

interface BackgroundProvider {
  /** The source of a picture that the user uploaded, once those have been read. */
  get(id: string): string | undefined | Promise<string | undefined>;
}

export class EffectFactory {
  constructor(private readonly backgroundProvider: BackgroundProvider) {}

  /** Fails when the background's picture can't be loaded. */
  async getEffect({ type, background = '', uploaded }: EffectRecord): Promise<AbstractEffect> {
    switch (type) {
      case EffectType.Noop:
        return new NoopEffect();
      case EffectType.Bokeh:
        return new BokehEffect();
      case EffectType.ChromaKey: {
        const effect = new ChromaKeyEffect();
        await effect.setBackground((uploaded ? await this.backgroundProvider.get(background) : background) ?? '');
        return effect;
      }
      default:
        throw new Error(`${type} is not defined`);
    }
  }
}
