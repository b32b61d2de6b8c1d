import type { ConferenceMemberModel, ConferenceStateModel } from '../../call-engine';
import { APP_EVENTS, eventBus } from '../../core/bus';

export type Picture = 'camera' | 'screen' | 'document';
type Video = Exclude<Picture, 'document'>;

/** Which of a tile's two videos is meant: the camera or the shared screen. */
const PARTICIPANT_VIDEO_MODE = { PRIMARY: 'primary', SECONDARY: 'secondary' } as const;

const otherThan = (video: Video): Video => (video === 'camera' ? 'screen' : 'camera');

export function sentPictures({ attributes: { participant, docSharingId } }: ConferenceMemberModel): Picture[] {
  return [
    ...(participant?.isStreamingVideo() ? ['camera' as const] : []),
    ...(participant?.isStreamingSecondaryVideo() ? ['screen' as const] : []),
    ...(docSharingId ? ['document' as const] : []),
  ];
}

/** While a document is on the stage, nobody is seen there. */
export function isSeenLarge(member: ConferenceMemberModel, { attributes }: ConferenceStateModel): boolean {
  const { stageDocument, isMosaicVideo, isFullVideo } = attributes;
  return Boolean(member.get('selected') && !stageDocument && (isFullVideo || !isMosaicVideo));
}

/** What the user sees of the member: in the large place, or else in the tile. */
export function seenPicture(member: ConferenceMemberModel, state: ConferenceStateModel): Picture | undefined {
  const stageDocument = state.get('stageDocument');
  if (stageDocument && stageDocument === member.get('docSharingId')) return 'document';
  const [only, second] = sentPictures(member).filter((picture) => picture !== 'document');
  if (!second) return only;
  return isSeenLarge(member, state) ? largeVideo(member) : (wishedInTile(member) ?? 'screen');
}

/** The main area has the screen if there is one, unless the user has swapped the two. */
export function largeVideo(member: ConferenceMemberModel): Video {
  const wished = wishedInTile(member);
  if (wished) return otherThan(wished);
  return member.get('participant')?.isStreamingSecondaryVideo() ? 'screen' : 'camera';
}

export function wishedInTile(member: ConferenceMemberModel): Video | undefined {
  const { state, mode } = member.get('isForceSwitchVideo') ?? {};
  if (!state) return undefined;
  return mode === PARTICIPANT_VIDEO_MODE.SECONDARY ? 'screen' : 'camera';
}

/** For a member who sends two videos. The main area shows the other one. */
export function showInTile(member: ConferenceMemberModel, video: Video): void {
  const { PRIMARY, SECONDARY } = PARTICIPANT_VIDEO_MODE;
  member.set({ isForceSwitchVideo: { state: true, mode: video === 'screen' ? SECONDARY : PRIMARY } });
  tellMainArea(member);
}

export function showLarge(member: ConferenceMemberModel, video: Video): void {
  if (largeVideo(member) !== video) showInTile(member, otherThan(video));
}

export function forgetWish(member: ConferenceMemberModel): void {
  const { state } = member.get('isForceSwitchVideo') ?? {};
  if (state === false) return;
  member.set({ isForceSwitchVideo: { state: false, mode: null } });
  if (state) tellMainArea(member);
}

function tellMainArea(member: ConferenceMemberModel): void {
  if (member.get('selected')) eventBus.trigger(APP_EVENTS.CONFERENCE_SWITCH_PARTICIPANT_VIDEO, member);
}
