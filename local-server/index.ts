import { areas } from './areas';
import { found, type LocalServerOptions, organization, type ServerRecord, ServerState } from './core';
import { accountHolders, type SignInAnswer, signIn, signInKeyOf } from './people/sessions';
import { FIRST_ROOM_ID, sampleLinkCodes } from './rooms/seedRooms';

export type { RecordedEvent, RecordedRequest } from './core';
export type { LocalServerOptions, ServerRecord, SignInAnswer };

type KnobsOf<Areas> = Areas extends readonly [infer First, ...infer Rest]
  ? (First extends { knobs(state: ServerState): infer Own } ? Own : unknown) & KnobsOf<Rest>
  : unknown;

export type Knobs = KnobsOf<typeof areas>;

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
  accounts: [anna: Account, ben: Account, vera: Account, ...others: Account[]];
  /** Codes of invitation links. `plain` leads to the room `roomId`, the others to a room each that Vera administers. */
  links: ReturnType<typeof sampleLinkCodes>;
  /** A group of the first twelve accounts, which Anna administers. */
  roomId: string;
  knobs: Knobs;
  record: ServerRecord;
  /** For the server's own tests. */
  state: ServerState;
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
  const state = new ServerState([...areas], options);
  const { listener } = state;
  await listener.start();

  return {
    address: listener.address,
    port: listener.port,
    accounts: accountsOf(state) as LocalServer['accounts'],
    links: sampleLinkCodes(state),
    roomId: FIRST_ROOM_ID,
    knobs: knobsOf(state),
    record: state.record,
    state,
    issueSession: (userId) => signIn(state, found(state.users.get(userId), 'User')),
    stop: () => listener.stop(),
    start: () => listener.start(),
    reset() {
      listener.breakWires();
      listener.setCut(false);
      state.reset();
    },
    close: () => state.close(),
  };
}

/** The knobs of all areas. Each turn is one change. */
function knobsOf(state: ServerState): Knobs {
  const knobs = state.areas.flatMap((area) => Object.entries(area.knobs?.(state) ?? {}));
  return Object.fromEntries(
    knobs.map(([name, turn]) => [name, (...values: unknown[]) => state.store.change(() => turn(...values))]),
  ) as unknown as Knobs;
}

function accountsOf(state: ServerState): Account[] {
  return accountHolders(state).map((user) => ({
    id: user._id,
    name: user.name,
    organization: organization.organizationId,
    login: user.userid,
    password: state.password,
    signInKey: signInKeyOf(state, user),
  }));
}
