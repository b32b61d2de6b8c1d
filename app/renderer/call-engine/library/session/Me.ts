/*
 * Represents the local user as a participant whose streams live on the connection instead of in
 * the record. The media getters override those of Participant and ask the connection what is being
 * published or sent; name, priority and role still come from the service. Messages to the
 * application, one participant or everybody are one request that differs only in the recipient's
 * id.
 */
import type { MediaStream } from '../streams/MediaStream';
import { NO_MEDIA, Participant, type ParticipantField, type ParticipantSession } from './Participant';
import type { ParticipantResource } from './resources';

/**
 * MySession derives its event names from this table, so a new field needs its event here.
 */
const FIELD_EVENTS = { name: 'onMeNameChanged', priority: 'onMePriorityChanged', role: 'onMeRoleChanged' } as const;

export type MySession = ParticipantSession & {
  getApplicationId(): string;
  getConferenceId(): string;
  newHttpPost(path: string, body: object): Promise<unknown>;
  fire(name: (typeof FIELD_EVENTS)[ParticipantField], me: Me): void;
};

/** The local participant. Its media are what this client sends, whatever the service reports. */
export class Me extends Participant {
  /**
   * `declare` narrows the type without creating a field. A real field could be initialised after
   * the parent's constructor and wipe out the session stored there.
   */
  declare protected readonly session: MySession;

  static fromDTO(session: MySession, resource: ParticipantResource): Me {
    // The reported media are dropped, so the inherited streams begin without suppliers.
    return new Me(session, { ...resource, media: NO_MEDIA, secondaryMedia: NO_MEDIA });
  }

  getMediaStream(): MediaStream | null {
    return this.connection.getPrimaryMediaStream();
  }

  /**
   * Throws once the session has closed and its connection is destroyed.
   */
  setMediaStream(stream: MediaStream | null): void {
    this.connection.setPrimaryMediaStream(stream);
  }

  getSecondaryMediaStream(): MediaStream | null {
    return this.connection.getSecondaryMediaStream();
  }

  setSecondaryMediaStream(stream: MediaStream | null): void {
    this.connection.setSecondaryMediaStream(stream);
  }

  isStreamingAudio(): boolean {
    return this.connection.isSendingPrimaryAudio();
  }

  isStreamingVideo(): boolean {
    return this.connection.isSendingPrimaryVideo();
  }

  isStreamingSecondaryAudio(): boolean {
    return this.connection.isSendingSecondaryAudio();
  }

  isStreamingSecondaryVideo(): boolean {
    return this.connection.isSendingSecondaryVideo();
  }

  sendMessageToApplication(text: string): Promise<void> {
    return this.sendMessage(this.session.getApplicationId(), text);
  }

  sendMessageToParticipant(text: string, participant: Participant): Promise<void> {
    return this.sendMessage(participant.getId(), text);
  }

  sendMessageToAll(text: string): Promise<void> {
    return this.sendMessage(this.session.getConferenceId(), text);
  }

  /**
   * Unlike the parent's method, it ignores the media in the resource and fires no media event.
   */
  update(resource: ParticipantResource): void {
    this.updateFields(resource, (field) => this.session.fire(FIELD_EVENTS[field], this));
  }

  private async sendMessage(sendTo: string, text: string): Promise<void> {
    await this.session.newHttpPost('/messages', { sendTo, text, persistent: false });
  }
}
