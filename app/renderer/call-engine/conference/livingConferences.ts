import { LivingRecords } from '../../records/living';

/** What the server's call events carry, each some of it. */
export interface ConferenceEvent {
  confId?: string;
  conferenceId?: string;
  userId?: string;
  veskoUserId?: string;
  handRaisedAt?: number | null;
  userName?: string;
  /** In the whole call. */
  raisedHands?: number;
}

export interface ConferenceFollower {
  handleConferenceEnd(): void;
  handleConferenceExit(): void;
  handleConferenceWaiting(): void;
  handleConferenceParticipantAnswer(): void;
  handleTempSpeakerToggle(event: ConferenceEvent, change: 'set' | 'unset'): void;
  /** Without a time the hand is lowered. */
  handleHandToggle(event: ConferenceEvent, handRaisedAt?: number | null): void;
  handleAllHandsLowered(): void;
  handleSystemConnection(state: number): void;
}

/** Every conference that the page knows of, by its id. */
export const livingConferences = new LivingRecords<ConferenceFollower>();
