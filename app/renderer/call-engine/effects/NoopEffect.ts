import { AbstractEffect } from './AbstractEffect';
import { drawOver } from './drawing';

/** Leaves the picture as it is. */
export class NoopEffect extends AbstractEffect {
  protected async drawFrame(): Promise<void> {
    drawOver(this.context.output, this.context.video);
  }
}
