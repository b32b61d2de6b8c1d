import type { MediaStream } from '../streams/MediaStream';
import { NO_MEDIA, Participant } from './Participant';
import type { ParticipantResource } from './resources';
import type { Session } from './Session';

const FIELD_EVENTS = { name: 'onMeNameChanged', priority: 'onMePriorityChanged', role: 'onMeRoleChanged' } as const;

/** The local participant. Its media are what this client sends, whatever the service reports. */
export class Me extends Participant {
  static fromDTO(session: Session, resource: ParticipantResource): Me {
    return new Me(session, { ...resource, media: NO_MEDIA, secondaryMedia: NO_MEDIA });
  }

  getMediaStream(): MediaStream | null {
    return this.connection.getPrimaryMediaStream();
  }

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

  update(resource: ParticipantResource): void {
    this.updateFields(resource, (field) => this.session.fire(FIELD_EVENTS[field], this));
  }

  private async sendMessage(sendTo: string, text: string): Promise<void> {
    await this.session.newHttpPost('/messages', { sendTo, text, persistent: false });
  }
}
