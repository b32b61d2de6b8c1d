/*
 * Keeps what is known of one participant and gives him two streams, primary and secondary, that
 * exist as long as the record does. Whether a stream carries sound or picture depends on its
 * suppliers, which are the session's connection or null. `update` compares a reported resource
 * with the record and fires an event for each difference. The setters send a request instead and
 * store its result silently, so the echo of an own change raises nothing.
 */
import type { WebRtcConnection } from '../connection/WebRtcConnection';
import { MediaStream } from '../streams/MediaStream';
import type { MediaFlags, ParticipantResource } from './resources';

export type ParticipantField = 'name' | 'priority' | 'role';

/**
 * One object shared by all who need it; `supply` only reads it.
 */
export const NO_MEDIA: MediaFlags = { audio: false, video: false };

const FIELD_EVENTS = {
  name: 'onParticipantNameChanged',
  priority: 'onParticipantPriorityChanged',
  role: 'onParticipantRoleChanged',
} as const;

type ParticipantEvent =
  (typeof FIELD_EVENTS)[ParticipantField] | 'onParticipantMediaChanged' | 'onParticipantSecondaryMediaChanged';

/** What a participant's record needs of its session. */
export interface ParticipantSession {
  readonly connection: WebRtcConnection;
  newHttpPatch(path: string, body: object): Promise<unknown>;
  fire(name: ParticipantEvent, participant: Participant): void;
}

/** Somebody who is online. A stream of his has a supplier exactly while the service says that he sends that kind. */
export class Participant {
  readonly id: string;
  name: string;
  priority: number;
  role: string;
  readonly mediaStream: MediaStream;
  readonly secondaryMediaStream: MediaStream;
  protected readonly connection: WebRtcConnection;

  protected constructor(
    protected readonly session: ParticipantSession,
    resource: ParticipantResource,
  ) {
    this.id = resource.id;
    this.name = resource.name;
    this.priority = resource.priority;
    this.role = resource.role;
    this.connection = session.connection;
    // The stream of a participant 'vera' is named 'vera#primary', so the two streams of one person
    // can be told apart.
    this.mediaStream = new MediaStream(`${this.id}#primary`, null, null);
    this.secondaryMediaStream = new MediaStream(`${this.id}#secondary`, null, null);
    // The result is ignored, as a new record has nothing to announce.
    this.supply(this.mediaStream, resource.media);
    this.supply(this.secondaryMediaStream, resource.secondaryMedia);
  }

  static fromDTO(session: ParticipantSession, resource: ParticipantResource): Participant {
    return new Participant(session, resource);
  }

  getId(): string {
    return this.id;
  }

  getName(): string {
    return this.name;
  }

  setName(name: string): Promise<void> {
    return this.change('name', name);
  }

  getPriority(): number {
    return this.priority;
  }

  setPriority(priority: number): Promise<void> {
    return this.change('priority', priority);
  }

  getRole(): string {
    return this.role;
  }

  setRole(role: string): Promise<void> {
    return this.change('role', role);
  }

  /**
   * Answers from what the service reported, not from whether data arrive. Me overrides this with
   * what is really sent.
   */
  isStreamingAudio(): boolean {
    return this.mediaStream.hasAudioSupplier();
  }

  isStreamingVideo(): boolean {
    return this.mediaStream.hasVideoSupplier();
  }

  isStreamingSecondaryAudio(): boolean {
    return this.secondaryMediaStream.hasAudioSupplier();
  }

  isStreamingSecondaryVideo(): boolean {
    return this.secondaryMediaStream.hasVideoSupplier();
  }

  /** Null only for `Me`, while nothing is published. */
  getMediaStream(): MediaStream | null {
    return this.mediaStream;
  }

  getSecondaryMediaStream(): MediaStream | null {
    return this.secondaryMediaStream;
  }

  /**
   * Fields come before media, and both events of the media fire only after their stream has been
   * changed.
   */
  update(resource: ParticipantResource): void {
    this.updateFields(resource, (field) => this.session.fire(FIELD_EVENTS[field], this));
    if (this.supply(this.mediaStream, resource.media)) this.session.fire('onParticipantMediaChanged', this);
    if (this.supply(this.secondaryMediaStream, resource.secondaryMedia)) {
      this.session.fire('onParticipantSecondaryMediaChanged', this);
    }
  }

  /**
   * Takes the suppliers away without an event. The streams themselves remain, so a tile that still
   * holds one simply loses its media.
   */
  destroy(): void {
    this.supply(this.mediaStream, NO_MEDIA);
    this.supply(this.secondaryMediaStream, NO_MEDIA);
  }

  protected updateFields(resource: ParticipantResource, onChange: (field: ParticipantField) => void): void {
    for (const field of ['name', 'priority', 'role'] as const) {
      // Equal values are skipped, which keeps notifications of own changes silent.
      if (this[field] === resource[field]) continue;
      // Stored before the callback, so the listener reads the new value. Object.assign is used
      // because TypeScript can't match a field chosen at run time with the type of its value.
      Object.assign(this, { [field]: resource[field] });
      onChange(field);
    }
  }

  /** Says whether anything changed. */
  private supply(stream: MediaStream, { audio, video }: MediaFlags): boolean {
    // Nothing is touched when both kinds already agree. If only one differs, both suppliers are
    // set again and the change is reported once.
    if (stream.hasAudioSupplier() === audio && stream.hasVideoSupplier() === video) return false;
    stream.setAudioSupplier(audio ? this.connection : null);
    stream.setVideoSupplier(video ? this.connection : null);
    return true;
  }

  private async change(field: ParticipantField, value: string | number): Promise<void> {
    // Ids are escaped, so a slash in one can't change the path.
    const path = `/participants/${encodeURIComponent(this.id)}`;
    const answer = (await this.session.newHttpPatch(path, { [field]: value })) as Partial<ParticipantResource> | null;
    // The service's value wins, even if it is 0 or empty; the requested one serves only when the
    // answer lacks the field. After setPriority(3) with an empty answer, 3 is stored. A refused
    // request throws earlier and changes nothing.
    Object.assign(this, { [field]: answer?.[field] ?? value });
  }
}
