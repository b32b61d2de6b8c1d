import type { ConferenceStateModel } from '../../call-engine';
import { socketIOManager } from '../../connection/socket';

/** It leaves the stage, here too, once the server has told everybody. */
export function stopOwnDocument({ attributes }: ConferenceStateModel): void {
  const { confId: conferenceId, docSharingId } = attributes;
  if (docSharingId) socketIOManager.emit('conference_doc_sharing_stop', { conferenceId, docSharingId });
}
