import Backbone from 'backbone';
import { difference } from 'underscore';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { revokeLocalAddresses } from '../../message-actions';
import type { MessageModel } from '../../records/messages';
import { keptAttachments } from './keptAttachments';
import { lacksContent } from './pickedFiles';

/**
 * Files and documents that wait to be sent, in the composer or outside it. Whatever leaves is ended: a sent file has a
 * record of its own. On disk they outlast the page, until somebody takes them out.
 */
export class PendingAttachments extends Backbone.Collection<MessageModel> {
  private readonly holdReload = pageReload.createHold();

  constructor(attachments: MessageModel[] = []) {
    super();
    this.on('add', (attachment) => keptAttachments.add(attachment));
    this.on('remove', (attachment) => {
      keptAttachments.remove(attachment);
      endAttachment(attachment);
    });
    this.on('reset', (_self, { previousModels }: { previousModels: MessageModel[] }) =>
      difference(previousModels, this.models).forEach(endAttachment),
    );
    this.on('update reset', () => this.holdReload(this.length > 0));
    this.listenTo(eventBus, APP_EVENTS.DELETE_MESSAGES_MEDIA_KEYBOARD, (localID: string) =>
      this.remove(this.where({ localID })),
    );
    this.add(attachments);
  }

  /** They go on living. What is still being fetched stays, and ends here. */
  handOver(): MessageModel[] {
    const ready = this.reject(lacksContent);
    this.remove(ready, { silent: true });
    this.reset([...this.models]);
    return ready;
  }

  letReload(): void {
    this.holdReload(false);
  }

  /** Whatever waits here goes on waiting on disk. */
  release(): void {
    this.reset();
    this.stopListening();
  }
}

function endAttachment(attachment: MessageModel): void {
  channel('dragAndDrop-channel').trigger(APP_EVENTS.DRAG_AND_DROP_FETCH_CANCEL, attachment);
  revokeLocalAddresses(attachment.get('file') ?? {});
  attachment.release();
}
