import { type Hair, samplePeople } from '../../people/samplePeople';
import { relayOf } from '../forwarding/Source';
import type { MediaConference } from '../MediaConference';
import type { Line, MediaParticipant } from '../MediaParticipant';
import { FRAMES_PER_SECOND, VOICES } from './clipFile';
import { pictureClip, soundClip } from './clipPlayers';

export interface Performance {
  /** The sample person whose figure is shown. */
  login: string;
  hasMicrophone?: boolean;
  hasCamera?: boolean;
  sharesScreen?: boolean;
}

const VOICE_BY_HAIR: Record<Hair, number> = { beard: 0, short: 0, curly: 1, bob: 1, long: 2, bun: 2 };
/** Steps of the golden ratio spread any number of speakers evenly over the clip. */
const TURN_STEP = 0.618;
const STAGE: Line = { isLink: false, send() {}, end() {} };

/**
 * Puts a participant online as a sample person: a source inside the service, with no connection. Call it again to
 * change what he sends; `hangUp` ends it.
 */
export function perform(participant: MediaParticipant, performance: Performance): void {
  const { login, hasMicrophone = true, hasCamera = true, sharesScreen = false } = performance;
  const index = samplePeople.findIndex(([candidate]) => candidate === login);
  const hair = samplePeople[index]?.[3];
  if (!hair) throw new Error(`There is no clip of ${login}`);

  const isOnStage = participant.line === STAGE;
  if (!isOnStage) participant.takeLine(STAGE);
  const { primary, secondary } = participant.sources;
  const voice = soundClip(VOICES[VOICE_BY_HAIR[hair]] as string, (index * TURN_STEP) % 1);
  primary.audio.setProducer(hasMicrophone ? voice : undefined);
  primary.video.setProducer(hasCamera ? pictureClip(login, FRAMES_PER_SECOND.person) : undefined);
  secondary.video.setProducer(sharesScreen ? pictureClip('slides', FRAMES_PER_SECOND.slides) : undefined);
  participant.setSending({
    primary: { audio: hasMicrophone, video: hasCamera },
    secondary: { audio: false, video: sharesScreen },
  });
  if (!isOnStage) participant.goOnline();
}

/** Puts a participant online who sends back another's sound and picture, for as long as that one sends them. */
export function mirror(conference: MediaConference, participant: MediaParticipant, original: MediaParticipant): void {
  let stopWatching: (() => void) | undefined;
  participant.takeLine({ isLink: false, send() {}, end: () => stopWatching?.() });
  for (const kind of ['audio', 'video'] as const) {
    participant.sources.primary[kind].setProducer(relayOf(original.sources.primary[kind]));
  }
  stopWatching = conference.watch(() =>
    participant.setSending({ ...participant.sending, primary: original.sending.primary }),
  );
  participant.goOnline();
}
