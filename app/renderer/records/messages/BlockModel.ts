import type Backbone from 'backbone';
import { BaseModel } from '../../connection/rest';
import { MESSAGE_TYPE } from './kinds';

/** A service block's attributes are its message's, so its `type` has to be true of both. */
export const BLOCK_TYPES = { UNITED: 'united', INTERNAL: 'internal', SYSTEM: MESSAGE_TYPE.SERVICE } as const;

/** What a day of the history is made of. With the type `INTERNAL` and nothing else, it is the divider. */
export class BlockModel<Attributes extends Backbone.ObjectHash = Backbone.ObjectHash> extends BaseModel<Attributes> {
  /** Leaves its day, and its view goes with it. The server knows nothing of blocks. */
  override destroy(): false {
    this.trigger('destroy', this, this.collection);
    return false;
  }

  release(): void {
    this.stopListening();
    this.trigger('release', this);
  }
}
