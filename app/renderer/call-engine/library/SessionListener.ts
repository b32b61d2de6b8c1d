/*
 * Gives the application a base class for hearing what happens in a session: the session itself,
 * the conference, the other participants and the user. Each handler gets the object concerned and
 * reads what is logged from its getters at the moment of the call, so no old value comes along. A
 * subclass overrides what it needs, and the rest fall back to a console line. No handler returns a
 * value or shares state with another. The imports are types alone, so loading this class does not
 * load the session code.
 */
import type { SessionState } from './constants';
import type { Conference } from './session/Conference';
import type { Me } from './session/Me';
import type { Participant } from './session/Participant';

/**
 * Just the two getters that the default handler reads, so any object with both will do. An
 * override sees this narrow type too, and has to keep its own reference to the session if it wants
 * more.
 */
interface SessionStatus {
  getId(): number;
  getState(): SessionState;
}

/** Replace the methods that matter; the others write one line to the log. */
export class SessionListener {
  onSessionStateChanged(session: SessionStatus): void {
    console.info(`Session ${session.getId()} state changed: ${session.getState()}`);
  }

  /** Another device of the user has this one's place. Unless the session is closed now, it takes that back. */
  onTakenElsewhere(): void {
    console.info('The session is open on another device');
  }

  /** Nothing has come from the service for some seconds, or something comes again. */
  onConnectionSilenceChanged(isSilent: boolean): void {
    console.info(`The connection has ${isSilent ? 'fallen silent' : 'come back'}`);
  }

  onConferenceNameChanged(conference: Conference): void {
    console.info(`Conference ${conference.getId()} name changed: ${conference.getName()}`);
  }

  onConferenceRecordingStarted(conference: Conference): void {
    console.info(`Conference ${conference.getId()} recording started`);
  }

  onConferenceRecordingStopped(conference: Conference): void {
    console.info(`Conference ${conference.getId()} recording stopped`);
  }

  onConferenceEnded(conference: Conference): void {
    console.info(`Conference ${conference.getId()} ended`);
  }

  onParticipantJoined(participant: Participant): void {
    console.info(`Participant ${participant.getId()} joined`);
  }

  onParticipantExited(participant: Participant): void {
    console.info(`Participant ${participant.getId()} exited`);
  }

  onParticipantNameChanged(participant: Participant): void {
    console.info(`Participant ${participant.getId()} name changed: ${participant.getName()}`);
  }

  onParticipantPriorityChanged(participant: Participant): void {
    console.info(`Participant ${participant.getId()} priority changed: ${participant.getPriority()}`);
  }

  onParticipantRoleChanged(participant: Participant): void {
    console.info(`Participant ${participant.getId()} role changed: ${participant.getRole()}`);
  }

  onParticipantMediaChanged(participant: Participant): void {
    // Audio comes first, then video: "true, false" is a participant who is heard but sends no
    // picture.
    const flags = `${participant.isStreamingAudio()}, ${participant.isStreamingVideo()}`;
    console.info(`Participant ${participant.getId()} media changed: ${flags}`);
  }

  onParticipantSecondaryMediaChanged(participant: Participant): void {
    // Same order as for the primary media, audio before video, but read from the participant's
    // second pair of streams.
    const flags = `${participant.isStreamingSecondaryAudio()}, ${participant.isStreamingSecondaryVideo()}`;
    console.info(`Participant ${participant.getId()} secondary media changed: ${flags}`);
  }

  onMeExpelled(me: Me): void {
    console.info(`Me ${me.getId()} expelled`);
  }

  onMeNameChanged(me: Me): void {
    console.info(`Me ${me.getId()} name changed: ${me.getName()}`);
  }

  onMePriorityChanged(me: Me): void {
    console.info(`Me ${me.getId()} priority changed: ${me.getPriority()}`);
  }

  onMeRoleChanged(me: Me): void {
    console.info(`Me ${me.getId()} role changed: ${me.getRole()}`);
  }

  onMeReceivedMessageFromApplication(me: Me, text: string): void {
    console.info(`Me ${me.getId()} received message from the application: ${text}`);
  }

  /** The sender is missing when he has left already. */
  onMeReceivedMessageFromParticipant(me: Me, text: string, participant: Participant | null): void {
    // With no sender the optional call gives undefined and the text says "unknown". An override
    // has to allow for null as well, or it breaks on a message whose sender has left.
    console.info(`Me ${me.getId()} received message from participant ${participant?.getId() ?? 'unknown'}: ${text}`);
  }
}
