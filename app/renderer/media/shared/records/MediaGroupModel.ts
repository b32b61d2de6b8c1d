import Backbone from 'backbone';
import type { MessageMediaModel } from './MessageMediaModel';

interface Month {
  /** "MM-YYYY", in local time. */
  id: string;
  timestamp: number;
  /** In the order in which they are shown, newest first. */
  messages: Backbone.Collection<MessageMediaModel>;
}

/** One month of a list of media. It leaves the list with its last item. */
export class MediaGroupModel extends Backbone.Model<Month> {
  readonly messages: Month['messages'];

  constructor(id: string, timestamp: number) {
    const messages = new Backbone.Collection<MessageMediaModel>();
    super({ id, timestamp, messages });
    this.messages = messages;
    messages.on('remove', () => messages.length === 0 && this.trigger('destroy', this, this.collection));
  }
}
