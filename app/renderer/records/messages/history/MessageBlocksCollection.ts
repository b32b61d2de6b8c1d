import type Backbone from 'backbone';
import { OwningCollection } from '../../living';
import { BLOCK_TYPES, BlockModel } from '../BlockModel';
import { ServiceMessageModel } from '../service/ServiceMessageModel';
import { MessageBlockModel } from './MessageBlockModel';

function createBlock(attributes: Backbone.ObjectHash, options: object) {
  if (attributes.type === BLOCK_TYPES.UNITED) return new MessageBlockModel(attributes, options);
  if (attributes.type === BLOCK_TYPES.SYSTEM) return new ServiceMessageModel(attributes, options);
  return new BlockModel(attributes, options);
}

/** The sender blocks, service messages and divider of one day, in the order in which they are shown. */
export class MessageBlocksCollection extends OwningCollection<BlockModel> {
  override model = createBlock;
}
