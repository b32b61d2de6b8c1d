import { found } from './http/answers';
import { createKnobs, type Knobs } from './knobs';
import { Listener, LOOPBACK, type TlsIdentity } from './Listener';
import { linkIds, organization } from './organization/Directory';
import { INNER_USER } from './organization/records';
import type { Mail, ServerRecord } from './ServerRecord';
import { ServerState, type SignInAnswer } from './ServerState';
import { StateFile } from './StateFile';

export type { RecordedEvent, RecordedRequest } from './ServerRecord';
export type { Knobs, ServerRecord, SignInAnswer };

export interface LocalServerOptions {
  /** A free one when absent. */
  port?: number;
  /** Where the password, the issued tokens and the guests outlive the process. */
  stateFile?: string;
  version?: string;
  /** Serves https with this key and certificate. */
  tls?: TlsIdentity;
  /** Hears the one-time codes that a real server would mail. */
  onMail?: (mail: Mail) => void;
}

export interface Account {
  id: string;
  name: string;
  /** What is typed into the sign-in form: organisation, login, password. */
  organization: string;
  login: string;
  password: string;
  signInKey: string;
}

export interface LocalServer {
  /** Without a trailing slash: "http://127.0.0.1:47810". */
  address: string;
  port: number;
  accounts: [anna: Account, ben: Account, ...others: Account[]];
  /** Ids of invitation links; all lead to the room `roomId`, which Anna administers. */
  links: typeof linkIds;
  roomId: string;
  knobs: Knobs;
  record: ServerRecord;
  /** What a sign-in would answer, without a request: for tests that begin signed in. */
  issueSession(userId: string): SignInAnswer;
  /** Stops listening and keeps all state. */
  stop(): Promise<void>;
  start(): Promise<void>;
  /** Back to the ready organisation: no tokens, no guests, no knobs, an empty record. */
  reset(): void;
  close(): Promise<void>;
}

/** Starts a messaging server for trying, developing and testing, on the loopback address only. */
export async function startLocalServer(options: LocalServerOptions = {}): Promise<LocalServer> {
  const state = new ServerState(new StateFile(options.stateFile), options.onMail);
  state.version = options.version ?? state.version;
  const listener = new Listener(state, options.port ?? 0, options.tls);
  await listener.start();

  return {
    address: `${options.tls ? 'https' : 'http'}://${LOOPBACK}:${listener.port}`,
    port: listener.port,
    accounts: accountsOf(state) as LocalServer['accounts'],
    links: linkIds,
    roomId: found(state.directory.rooms[0], 'Room')._id,
    knobs: createKnobs(state, listener),
    record: state.record,
    issueSession: (userId) => state.signIn(found(state.directory.user(userId), 'User')),
    stop: () => listener.stop(),
    start: () => listener.start(),
    reset() {
      listener.breakWires();
      listener.setCut(false);
      state.reset();
      state.version = options.version ?? state.version;
    },
    close() {
      state.mishaps.clear();
      return listener.stop();
    },
  };
}

function accountsOf(state: ServerState): Account[] {
  return state.directory.users
    .filter(({ type }) => type === INNER_USER)
    .map((user) => ({
      id: user._id,
      name: user.name,
      organization: organization.organizationId,
      login: user.userid,
      password: state.file.state.password,
      signInKey: state.signInKeyOf(user),
    }));
}
