/*
 * Marks the tiles of those who are heard. Media changes put participants into a map or take them
 * out, and a timer reads the sound level of those in it. Reading starts with
 * `setAudioStreamInterval` and lasts until `stop`, which leaves the map as it is.
 */
import type { ConferenceModel, Participant } from '../../call-engine';

const POLL_MS = 700;

/** Everybody who sends sound, and from time to time a look at who of them is heard. */
export class TalkingList {
  private readonly activeParticipants = new Map<string, { id: string; name: string }>();
  private poll?: number;

  /** `highlight` marks a member's tile, or takes the mark away. */
  constructor(
    private readonly model: ConferenceModel,
    private readonly highlight: (id: string, isTalking: boolean) => void,
  ) {}

  handleParticipantMediaChanged(participant: Participant): void {
    const id = participant.getId();
    if (participant.isStreamingAudio()) this.activeParticipants.set(id, { id, name: participant.getName() });
    else this.stopAudioStreamHighlight(participant);
  }

  stopAudioStreamHighlight(participant: Participant): void {
    // `delete` is false for an unknown id, so no mark is taken from somebody who was not listed.
    if (this.activeParticipants.delete(participant.getId())) this.highlight(participant.getId(), false);
  }

  setAudioStreamInterval(): void {
    // Otherwise a second call would leave the first timer running, with its id lost.
    this.stop();
    this.poll = window.setInterval(() => this.getAudioStatistics(), POLL_MS);
  }

  stop(): void {
    clearInterval(this.poll);
  }

  private getAudioStatistics(): void {
    for (const id of this.activeParticipants.keys()) {
      const member = this.model.members.get(id);
      if (!member?.get('isRendered')) continue;
      const level = member.get('participant')?.getMediaStream()?.getAudioStatistics().getLevel();
      this.highlight(id, Boolean(level));
    }
  }
}
