import type { ConferenceMemberModel, ConferenceStateModel } from '../../../call-engine';
import { VIDEO_BITRATE } from '../../../core/consts';

/**
 * Tells the media service how good a member's camera needs to arrive: as good as it is for whoever is shown large, else
 * by the number of tiles. Never limits the own stream, since that would limit what everybody else receives.
 */
export function limitVideo(member: ConferenceMemberModel | undefined, state: ConferenceStateModel): void {
  const { isMosaicVideo, isFullVideo, maxVideoBitrate } = state.attributes;
  const isLarge = member?.get('selected') && (isFullVideo || !isMosaicVideo);
  const limit = isLarge ? VIDEO_BITRATE.FHD : maxVideoBitrate;
  if (limit && !member?.isMe()) member?.get('participant')?.getMediaStream()?.setMaxVideoBitrate(limit);
}
