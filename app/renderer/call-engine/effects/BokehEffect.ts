import type { EffectContext } from './AbstractEffect';
import { clear, type DrawingLayer, drawBlurred, drawOver, makeOpaque } from './drawing';
import { PersonEffect } from './PersonEffect';

const BLUR_LEVEL = 10;
/** Measured: a quarter in size takes a tenth of the time, and once blurred it looks the same. */
const SCALE = 1 / 4;

/** Blurs what is behind the person. */
export class BokehEffect extends PersonEffect {
  private surroundings!: DrawingLayer;
  private blurredBackground!: DrawingLayer;

  override init(context: EffectContext): void {
    super.init(context);
    this.surroundings = this.addLayer(SCALE);
    // Fine patterns would turn into coarse ones.
    this.surroundings.context.imageSmoothingQuality = 'high';
    this.blurredBackground = this.addLayer(SCALE);
  }

  /** Only the surroundings go into the blur: with the person in it, dark hair would get a dark glow. */
  protected drawBehind(output: DrawingLayer, frame: CanvasImageSource, mask: CanvasImageSource): void {
    const { surroundings, blurredBackground } = this;
    drawOver(surroundings, frame);
    drawOver(surroundings, mask, 'destination-out');
    clear(blurredBackground);
    drawBlurred(blurredBackground, surroundings.canvas, BLUR_LEVEL * SCALE);
    makeOpaque(blurredBackground);
    drawOver(output, blurredBackground.canvas, 'destination-over');
  }
}
