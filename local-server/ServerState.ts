/*
 * Holds the server's shared state in two layers: what lasts in the state file, and what seed sets
 * anew in memory. The constructor and reset both end in seed, so a reset server begins with the
 * same defaults as a new one. Events go out through the set of logged-in lines, while mails and
 * secrets are noted in the record.
 */
import { createHmac } from 'node:crypto';
import { Mishaps } from './http/Mishaps';
import { Directory, organization } from './organization/Directory';
import type { User } from './organization/records';
import { emptyRecord, type Mail } from './ServerRecord';
import type { StateFile } from './StateFile';
import { Tokens } from './Tokens';

const DEFAULT_FEATURES = {
  'nerlo-documents': false,
  ldap: false,
  nerlo: false,
  telephony: false,
  calling: true,
  singleorg: false,
  'hide-internal-login': false,
  'nerlo-oauth2': false,
  uploading: true,
  mailserver: true,
  remote: false,
  messaging: true,
};

export type Feature = keyof typeof DEFAULT_FEATURES;

export interface ClientLine {
  userId: string;
  send(event: string, payload?: unknown): void;
}

/** All that routes and socket handlers read and change. */
export class ServerState {
  readonly record = emptyRecord();
  readonly mishaps = new Mishaps();
  readonly tokens: Tokens;
  /** The sockets that have logged in. */
  readonly lines = new Set<ClientLine>();
  /**
   * This field and the five below are assigned in seed, which the compiler cannot see from the
   * constructor; hence the exclamation marks.
   */
  directory!: Directory;
  version!: string;
  features!: Record<Feature, boolean>;
  tokenLifetimeSeconds!: number;
  oneTimeCodes!: Map<string, { code: string; attemptsLeft: number }>;
  socketLoginRefusals!: number[];

  constructor(
    readonly file: StateFile,
    private readonly onMail?: (mail: Mail) => void,
  ) {
    // The lifetime is passed as a function because seed has not set it yet, and so that a later
    // change applies to the next token.
    this.tokens = new Tokens(
      file,
      () => this.tokenLifetimeSeconds,
      (token) => this.noteSecret(token),
    );
    this.seed();
  }

  reset(): void {
    // Only grants and guests are emptied; the password stays. This must precede seed, which builds
    // the directory from the guests.
    Object.assign(this.file.state, { grants: [], guests: [] });
    this.file.save();
    this.mishaps.clear();
    // Copied into the same object, so whoever holds the record sees it emptied.
    Object.assign(this.record, emptyRecord());
    this.seed();
  }

  signIn(user: User) {
    const { accessToken, ...rest } = this.tokens.issue(user._id);
    // Everybody has the chat of saved messages, or the room of the invitation.
    return { user: ownRecord(user), newToken: accessToken, ...rest, organization, hasChats: true };
  }

  /**
   * Depends only on the password and the user's id, so the key stays the same after a reset.
   */
  signInKeyOf(user: User): string {
    return createHmac('sha256', this.file.state.password).update(user._id).digest('hex').slice(0, 32);
  }

  sendTo(userId: string, event: string, payload?: unknown): void {
    // A user may have several lines, one for each logged-in socket.
    for (const line of this.lines) if (line.userId === userId) line.send(event, payload);
  }

  sendToAll(event: string, payload?: unknown): void {
    for (const line of this.lines) line.send(event, payload);
  }

  /**
   * Changes the user in place and sends everybody only the changed fields.
   */
  updateUser(user: User, fields: Partial<User>): void {
    Object.assign(user, fields);
    this.sendToAll('user_updated', { _id: user._id, user: fields });
  }

  sendMail(mail: Mail): void {
    this.record.mails.push(mail);
    this.onMail?.(mail);
  }

  noteSecret(secret: unknown): void {
    if (typeof secret === 'string' && secret && !this.record.secrets.includes(secret)) this.record.secrets.push(secret);
  }

  private seed(): void {
    this.directory = new Directory(this.file.state.guests);
    this.version = '1.11.0';
    // A copy, so that switching a feature leaves the defaults alone for the next reset.
    this.features = { ...DEFAULT_FEATURES };
    this.tokenLifetimeSeconds = 3600;
    this.oneTimeCodes = new Map();
    this.socketLoginRefusals = [];
    this.noteSecret(this.file.state.password);
  }
}

export function ownRecord(user: User) {
  return { ...user, muted: [] };
}

export type SignInAnswer = ReturnType<ServerState['signIn']>;
