import { AbstractEffect } from './AbstractEffect';

/** Leaves the picture as it is. */
export class NoopEffect extends AbstractEffect {
  protected async drawFrame(): Promise<void> {
    const { output, video } = this.context;
    output.context.drawImage(video, 0, 0, output.canvas.width, output.canvas.height);
  }
}
