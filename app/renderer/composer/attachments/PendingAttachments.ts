import Backbone from 'backbone';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { revokeLocalAddresses } from '../../message-actions';
import type { MessageModel } from '../../records/messages';

/** The files and documents that wait in the composer. Whatever leaves is ended: a sent file has a record of its own. */
export class PendingAttachments extends Backbone.Collection<MessageModel> {
  private readonly holdReload = pageReload.createHold();

  constructor() {
    super();
    this.on('remove', endAttachment);
    this.on('reset', (_self, { previousModels }: { previousModels: MessageModel[] }) =>
      previousModels.forEach(endAttachment),
    );
    this.on('update reset', () => this.holdReload(this.length > 0));
    this.listenTo(eventBus, APP_EVENTS.DELETE_MESSAGES_MEDIA_KEYBOARD, (localID: string) =>
      this.remove(this.where({ localID })),
    );
  }

  /** They go on living. What is still being fetched stays, and ends here. */
  handOver(): MessageModel[] {
    const ready = this.filter((attachment) => !attachment.get('hasDragAndDropFile'));
    this.remove(ready, { silent: true });
    return ready;
  }

  release(): void {
    this.reset();
    this.stopListening();
  }
}

export function endAttachment(attachment: MessageModel): void {
  channel('dragAndDrop-channel').trigger(APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL, attachment);
  revokeLocalAddresses(attachment.get('file') ?? {});
  attachment.release();
}
