import { randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { Composition } from './forwarding/Composition';
import type { MediaKind, Source } from './forwarding/Source';
import { type Admission, CLOSE_CODE, MediaParticipant } from './MediaParticipant';

interface Events {
  /** He has come online or gone offline; `isOnline` tells which. */
  presence: [MediaParticipant];
  recording: [isRecording: boolean];
  ended: [];
}

/** One conference. Everybody who is online is told of every change. */
export class MediaConference extends EventEmitter<Events> {
  readonly id = randomUUID();
  isRecording = false;
  private readonly participants = new Map<string, MediaParticipant>();
  private readonly expelledTokens = new Set<string>();
  private readonly watchers = new Set<() => void>();
  private readonly composition = new Composition(this);

  constructor(public name: string) {
    super();
  }

  /** Somebody who is admitted already keeps his token. */
  admit(admission: Admission): MediaParticipant {
    const known = this.find(admission.id ?? '');
    if (known) return known;
    const participant: MediaParticipant = new MediaParticipant(admission, (change) => {
      this.announce(participant);
      if (change === 'presence') this.emit('presence', participant);
    });
    this.participants.set(participant.id, participant);
    return participant;
  }

  /** His token dies. He can be admitted again, with a new one. */
  expel(participantId: string): void {
    const participant = this.find(participantId);
    if (!participant) return;
    this.participants.delete(participantId);
    this.expelledTokens.add(participant.token);
    void participant.hangUp(CLOSE_CODE.expelled);
  }

  /** Nobody is announced as having left: the end says it all. */
  async end(): Promise<void> {
    const everybody = this.everybody();
    this.participants.clear();
    this.emit('ended');
    this.removeAllListeners();
    await Promise.all(everybody.map((participant) => participant.hangUp(CLOSE_CODE.ended)));
  }

  find(participantId: string): MediaParticipant | undefined {
    return this.participants.get(participantId);
  }

  everybody(): MediaParticipant[] {
    return [...this.participants.values()];
  }

  online(): MediaParticipant[] {
    return this.everybody().filter(({ isOnline }) => isOnline);
  }

  hasExpelled(token: string): boolean {
    return this.expelledTokens.has(token);
  }

  rename(name: string): void {
    this.name = name;
    this.notify(this.online(), 'updated', '/', this.toResource());
  }

  setRecording(isRecording: boolean): void {
    if (isRecording === this.isRecording) return;
    this.isRecording = isRecording;
    this.notify(this.online(), 'updated', '/', this.toResource());
    this.emit('recording', isRecording);
  }

  /** `sendTo` is a participant's id, or the conference's for everybody but the sender. */
  sendMessage(sentBy: string, sendTo: string, text: string): void {
    const receivers = this.online().filter(({ id }) => (sendTo === this.id ? id !== sentBy : id === sendTo));
    this.notify(receivers, 'created', `/messages/${randomUUID()}`, { sentBy, text });
  }

  /** What a viewer gets when he asks for a label: "conference", or a participant's id with "#primary" or "#secondary". */
  sourceOf(label: string, kind: MediaKind, viewer: MediaParticipant): Source | undefined {
    if (label === 'conference') return this.composition.sourcesFor(viewer)[kind];
    const [id = '', stream] = label.split('#');
    return stream === 'primary' || stream === 'secondary' ? this.find(id)?.sources[stream][kind] : undefined;
  }

  /** Calls `follow` now and after every change of who is there and what they send. Returns the way to stop. */
  watch(follow: () => void): () => void {
    this.watchers.add(follow);
    follow();
    return () => this.watchers.delete(follow);
  }

  toResource() {
    return { id: this.id, name: this.name, layout: 'mosaic', recording: { started: this.isRecording } };
  }

  private announce(participant: MediaParticipant): void {
    const location = `/participants/${participant.id}`;
    if (this.participants.has(participant.id))
      this.notify(this.online(), 'updated', location, participant.toResource());
    else this.notify(this.online(), 'deleted', location);
    for (const follow of this.watchers) follow();
  }

  private notify(receivers: MediaParticipant[], type: string, location: string, resource?: object): void {
    const text = JSON.stringify({ type, location, resource });
    for (const { line } of receivers) line?.send(text);
  }
}
