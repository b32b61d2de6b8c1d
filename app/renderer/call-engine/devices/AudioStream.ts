/*
 * Gives captured sound the `init` step that previews expect, with nothing to prepare.
 */
import { BaseStream } from './BaseStream';

export class AudioStream extends BaseStream {
  async init(): Promise<this> {
    return this;
  }
}
