import { randomBytes, randomUUID } from 'node:crypto';
import { type MediaKind, Source } from './forwarding/Source';

export const ROLES = ['moderator', 'speaker', 'attendee'] as const;
export const CLOSE_CODE = { ended: '4000', expelled: '4001' } as const;

type Role = (typeof ROLES)[number];
export type CloseCode = (typeof CLOSE_CODE)[keyof typeof CLOSE_CODE];
export type StreamName = 'primary' | 'secondary';
type MediaFlags = Record<MediaKind, boolean>;
export type Sending = Record<StreamName, MediaFlags>;

export interface Admission {
  name: string;
  /** A new one when absent. */
  id?: string;
  role?: Role;
}

/** What brings a participant's media and takes his notifications: a client's link, or a sample person's act. */
export interface Line {
  readonly isLink: boolean;
  send(text: string): void;
  end(code?: CloseCode): Promise<void> | void;
}

const NOTHING: Sending = { primary: { audio: false, video: false }, secondary: { audio: false, video: false } };

/** Somebody who may be in a conference. His sources outlive his lines, so that a viewer need not notice a change. */
export class MediaParticipant {
  readonly id: string;
  readonly token = randomBytes(24).toString('base64url');
  name: string;
  role: Role;
  priority = 0;
  isOnline = false;
  /** Nothing of his media comes through, either way. His requests do. */
  isCutOff = false;
  sending = NOTHING;
  readonly sources: Record<StreamName, Record<MediaKind, Source>> = {
    primary: { audio: new Source(), video: new Source() },
    secondary: { audio: new Source(), video: new Source() },
  };
  line?: Line;

  constructor(
    { id = randomUUID(), name, role = 'moderator' }: Admission,
    private readonly onChange: (change: 'presence' | 'details') => void,
  ) {
    this.id = id;
    this.name = name;
    this.role = role;
  }

  /** A participant has one line: a new one ends the former. */
  takeLine(line: Line): void {
    void this.hangUp();
    this.line = line;
  }

  goOnline(): void {
    this.isOnline = true;
    this.onChange('presence');
  }

  /** He goes offline and may come back. Resolves when nothing of the line is left. */
  async hangUp(code?: CloseCode): Promise<void> {
    const { line, isOnline } = this;
    this.line = undefined;
    this.isOnline = false;
    this.sending = NOTHING;
    const ended = line?.end(code);
    for (const source of Object.values(this.sources).flatMap(Object.values<Source>)) source.setProducer();
    if (isOnline) this.onChange('presence');
    await ended;
  }

  setSending(sending: Sending): void {
    if (JSON.stringify(sending) === JSON.stringify(this.sending)) return;
    this.sending = sending;
    this.onChange('details');
  }

  change(fields: { name?: string; priority?: number; role?: Role }): void {
    Object.assign(this, fields);
    this.onChange('details');
  }

  toResource() {
    const { id, name, priority, role, isOnline, sending } = this;
    return { id, name, priority, role, online: isOnline, media: sending.primary, secondaryMedia: sending.secondary };
  }
}
