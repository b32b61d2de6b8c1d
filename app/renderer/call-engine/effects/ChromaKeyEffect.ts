/*
 * Keeps one picture and fills it in behind the cut-out person on each drawn frame; `setBackground`
 * has to resolve before the first one.
 */
import { type DrawingLayer, drawBlurred, drawOver } from './drawing';
import { PersonEffect } from './PersonEffect';

/** Puts the person before a picture. */
export class ChromaKeyEffect extends PersonEffect {
  private readonly backgroundImage = new Image();

  /** Resolves when the picture can be drawn. */
  async setBackground(address: string): Promise<void> {
    this.backgroundImage.src = address;
    await this.backgroundImage.decode();
  }

  protected drawBehind(output: DrawingLayer, _frame: CanvasImageSource, mask: CanvasImageSource): void {
    const lightWrapping = this.segmentation?.modelParameters.parameters.lightWrapping ?? 0;
    // Each later 'destination-over' lands further back, so the glow must precede the picture to
    // show.
    if (lightWrapping > 0) drawBlurred(output, mask, lightWrapping, 'destination-over');
    drawOver(output, this.backgroundImage, 'destination-over');
  }
}
