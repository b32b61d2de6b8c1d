import { areas } from './areas';
import {
  type Area,
  found,
  Listener,
  type LocalServerOptions,
  organization,
  type ServerRecord,
  ServerState,
} from './core';
import { accountHolders, type SignInAnswer, signIn, signInKeyOf } from './people/sessions';
import { FIRST_ROOM_ID, sampleLinkCodes } from './rooms/seedRooms';

export type { RecordedRequest } from './core';
export type { LocalServerOptions, ServerRecord, SignInAnswer };

type KnobsOf<Areas> = Areas extends readonly [infer First, ...infer Rest]
  ? (First extends { knobs(state: ServerState, listener: Listener): infer Own } ? Own : unknown) & KnobsOf<Rest>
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
  const state = new ServerState(areas as readonly Area[], options);
  const listener = new Listener(state, areas as readonly Area[]);
  await listener.start();

  return {
    address: listener.address,
    port: listener.port,
    accounts: accountsOf(state) as LocalServer['accounts'],
    links: sampleLinkCodes(state),
    roomId: FIRST_ROOM_ID,
    knobs: knobsOf(state, listener),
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
    async close() {
      // First, so that the breaking lines change nobody's presence.
      state.lines.clear();
      await listener.end();
      await state.close();
    },
  };
}

/** The knobs of all areas. Each turn is one change. */
function knobsOf(state: ServerState, listener: Listener): Knobs {
  const knobs = areas.flatMap((area: Area) => Object.entries(area.knobs?.(state, listener) ?? {}));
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
