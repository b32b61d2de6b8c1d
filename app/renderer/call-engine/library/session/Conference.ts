/*
 * Holds the client's picture of one conference: its name, whether it is recorded, the local
 * participant and the others who are online. Changes come in two ways. Own requests go through the
 * session and are written here once they succeed, without an event; notifications and fetches
 * arrive through `update`, `addParticipant` and `removeParticipant`, which fire an event only
 * where something differs. The list of others and the index by id must therefore change together.
 */
import type { ConferenceLayout } from '../constants';
import { MediaStream } from '../streams/MediaStream';
import { Me, type MySession } from './Me';
import { Participant } from './Participant';
import type { ConferenceResource, DetailedConferenceResource } from './resources';

type ConferenceEvent = 'onConferenceNameChanged' | 'onConferenceRecordingStarted' | 'onConferenceRecordingStopped';

/**
 * The overloads of `fire` add up with those of MySession, so one session object serves the
 * conference, Me and the participants.
 */
type ConferenceSession = MySession & {
  getRecordingURL(): string;
  fire(name: ConferenceEvent, conference: Conference): void;
  fire(name: 'onParticipantJoined' | 'onParticipantExited', participant: Participant): void;
};

/** What a session knows of its conference. Own requests change it without a word to the listener. */
export class Conference {
  readonly id: string;
  readonly me: Me;
  private name: string;
  private readonly layout: ConferenceLayout;
  private recordingStarted: boolean;
  private readonly participants: Participant[];
  private readonly mediaStream: MediaStream;
  /** Everybody by id, `Me` included. */
  private readonly index: Map<string, Participant>;

  /**
   * The first participant of the resource is taken for the local one, so the order in which the
   * service lists them matters.
   */
  private constructor(
    private readonly session: ConferenceSession,
    { id, name, layout, recording, participants: [me, ...others] }: DetailedConferenceResource,
  ) {
    this.id = id;
    this.name = name;
    this.layout = layout;
    this.recordingStarted = recording.started;
    this.me = Me.fromDTO(session, me);
    // Those who are offline get no record; one is made when a notification or a fetch shows them
    // online.
    this.participants = others.filter(({ online }) => online).map((other) => Participant.fromDTO(session, other));
    this.mediaStream = new MediaStream('conference', session.connection, session.connection);
    this.index = new Map([this.me, ...this.participants].map((participant) => [participant.getId(), participant]));
  }

  static fromDTO(session: ConferenceSession, resource: DetailedConferenceResource): Conference {
    return new Conference(session, resource);
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  /**
   * The answer's name wins over the requested one: when ' Trimmed ' is sent and the answer says
   * 'Trimmed', the latter is kept. A refused request throws before the assignment, so the old name
   * stays.
   */
  async setName(name: string): Promise<void> {
    const answer = (await this.session.newHttpPatch('/', { name })) as Partial<ConferenceResource> | null;
    this.name = answer?.name ?? name;
  }

  getLayout(): ConferenceLayout {
    return this.layout;
  }

  getMe(): Me {
    return this.me;
  }

  /** The others, in the order in which they became known. */
  getParticipants(): readonly Participant[] {
    return this.participants;
  }

  /**
   * Finds `me` as well, whom the list of participants leaves out.
   */
  getParticipantById(id: string): Participant | null {
    return this.index.get(id) ?? null;
  }

  /** The whole conference as the service composes it. */
  getMediaStream(): MediaStream {
    return this.mediaStream;
  }

  isRecording(): boolean {
    return this.recordingStarted;
  }

  getRecordingURL(): string {
    return this.session.getRecordingURL();
  }

  async startRecording(): Promise<void> {
    await this.session.newHttpPost('/recording/start', {});
    // Set only after the request has succeeded. A notification of the same change then finds no
    // difference in `update` and stays silent.
    this.recordingStarted = true;
  }

  async stopRecording(): Promise<void> {
    await this.session.newHttpPost('/recording/stop', {});
    this.recordingStarted = false;
  }

  /**
   * A participant who is already known is ignored without an event, so a repeated notification
   * does no harm and the first record stays the valid one.
   */
  addParticipant(participant: Participant): void {
    if (this.index.has(participant.getId())) return;
    this.index.set(participant.getId(), participant);
    this.participants.push(participant);
    this.session.fire('onParticipantJoined', participant);
  }

  removeParticipant(participant: Participant): void {
    // Deleting doubles as the test for whether he was known, so a second removal fires nothing.
    if (!this.index.delete(participant.getId())) return;
    const position = this.participants.indexOf(participant);
    // `me` is in the index but not in the list. Without the check, a position of -1 would make
    // splice cut off the last participant.
    if (position !== -1) this.participants.splice(position, 1);
    this.session.fire('onParticipantExited', participant);
  }

  /**
   * Each value is stored before its event is fired, so a listener that asks the conference reads
   * the new state.
   */
  update({ name, recording }: ConferenceResource): void {
    if (name !== this.name) {
      this.name = name;
      this.session.fire('onConferenceNameChanged', this);
    }
    if (recording.started !== this.recordingStarted) {
      this.recordingStarted = recording.started;
      this.session.fire(recording.started ? 'onConferenceRecordingStarted' : 'onConferenceRecordingStopped', this);
    }
  }

  /** Takes the media away. Ids and names stay readable. */
  destroy(): void {
    // The list and the index are left as they are, and no event is fired.
    for (const participant of [this.me, ...this.participants]) participant.destroy();
    this.mediaStream.setAudioSupplier(null);
    this.mediaStream.setVideoSupplier(null);
  }
}
