/*
 * Times joining, first pictures and a crowd of tiles, and returns each as a figure with the value
 * it is held against. Each round joins anew and leaves at its end, so rounds don't share a
 * session. Two helpers briefly replace methods of `RTCPeerConnection.prototype` to learn when the
 * engine reaches a certain point; they affect the whole page and so must not overlap with other
 * measurements. `makeCalls` measures nothing and just runs complete calls one after another.
 */
import { type Figure, median } from '../../../shared/Figure';
import { type Session, SessionOptions, VeskoSDK, VeskoSDKOptions } from '../library';

const ROUNDS = 11;
const FRAME_MS = 1000 / 60;
const TILES = 12;

export interface Entrance {
  uri: string;
  token: string;
}

const join = ({ uri, token }: Entrance) => VeskoSDK.join(uri, token, new SessionOptions());
const othersIn = (session: Session) => session.getConference()?.getParticipants() ?? [];
/**
 * Listens from the moment it is called, so call it before the step that causes the event.
 */
const next = (target: EventTarget, event: string) =>
  new Promise((resolve) => target.addEventListener(event, resolve, { once: true }));

/** The page's half of the engine's benchmark. The conference holds fourteen sample people. */
export async function measureEngine(entrance: Entrance): Promise<Figure[]> {
  await VeskoSDK.initialize(new VeskoSDKOptions());
  return [await measureJoin(entrance), await measureFirstPicture(entrance), ...(await measureCrowd(entrance))];
}

export async function makeCalls(entrance: Entrance, count: number): Promise<void> {
  const camera = VeskoSDK.getDeviceRegistry().getCameras()[0];
  for (let call = 0; call < count; call++) {
    const session = await join(entrance);
    await camera?.acquire();
    session.getConference()?.getMe().setMediaStream(VeskoSDK.createMediaStream(null, camera));
    // Waits for real pictures from two people, so a call isn't ended before its media flow.
    await Promise.all(bindTiles(session, 2).map(firstPictureOf));
    VeskoSDK.exit2(session);
    camera?.release();
  }
}

/**
 * `work` hands back its own clean-up, which runs after the clock has been read. Leaving a session
 * or closing a connection is therefore not part of the time.
 */
async function timed(work: () => Promise<() => void>): Promise<number> {
  const start = performance.now();
  const end = await work();
  const elapsedMs = performance.now() - start;
  end();
  return elapsedMs;
}

async function measureJoin(entrance: Entrance): Promise<Figure> {
  const [ours, bare]: [number[], number[]] = [[], []];
  // The two kinds alternate, so a machine that slows down midway burdens both medians alike.
  for (let round = 0; round < ROUNDS; round++) {
    ours.push(await timed(() => join(entrance).then((session) => () => VeskoSDK.exit2(session))));
    bare.push(await timed(() => connectBare(entrance)));
  }
  return {
    name: 'Joining, against a bare connection',
    value: median(ours),
    unit: 'ms',
    against: median(bare),
    limit: 1.5,
  };
}

/** The least that joins: one offer, the open channel, and the list of who is there. */
async function connectBare({ uri, token }: Entrance): Promise<() => void> {
  const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` };
  const pc = new RTCPeerConnection();
  // With `negotiated` the channel isn't announced in-band; both ends must already agree on id 1.
  // The listener is attached before the connection starts, so the opening can't be missed.
  const opened = next(pc.createDataChannel('', { negotiated: true, id: 1 }), 'open');
  // Without an argument `setLocalDescription` makes the offer itself. The first candidate is
  // enough to go on, and the description read below then includes it.
  await Promise.all([next(pc, 'icecandidate'), pc.setLocalDescription()]);
  const body = JSON.stringify({ sdp: pc.localDescription?.sdp });
  const { sdp } = await (await fetch(`${uri}/`, { method: 'POST', headers, body })).json();
  await pc.setRemoteDescription({ type: 'answer', sdp });
  await opened;
  await (await fetch(`${uri}/?detailed=true`, { headers })).json();
  return () => pc.close();
}

async function measureFirstPicture(entrance: Entrance): Promise<Figure> {
  const times: number[] = [];
  const joinAndSee = async () => {
    const session = await join(entrance);
    // Asks for one person's picture; the time runs from before the join until that frame is
    // presented.
    await Promise.all(bindTiles(session, 1).map(firstPictureOf));
    return () => VeskoSDK.exit2(session);
  };
  for (let round = 0; round < ROUNDS; round++) times.push(await timed(joinAndSee));
  return {
    name: "From joining to a sample person's picture",
    value: median(times),
    unit: 'ms',
    against: 1000,
    limit: 1,
  };
}

async function measureCrowd(entrance: Entrance): Promise<Figure[]> {
  const halts: number[] = [];
  const offers: number[] = [];
  const ticks: number[] = [];
  for (let round = 0; round < 5; round++) {
    const session = await join(entrance);
    const { connection } = session;
    // Fourteen people are used up exactly: one for the first picture, twelve for the tiles, and
    // `others[12]` for the picture before the statistics.
    const [first, ...others] = othersIn(session);
    // Gets media flowing before the measurement, so that the halts below come from binding tiles
    // and not from starting up.
    await firstPictureOf(tileOf(first?.getMediaStream()));

    // The offers are counted from the resource timings, so those of the join and the first tile
    // must be gone.
    performance.clearResourceTimings();
    // The elements are made beforehand, without streams, to keep their creation out of the
    // measured halt.
    const tiles = others.slice(0, TILES).map(() => tileOf(null));
    const bindAll = () => {
      for (const [index, tile] of tiles.entries()) tile.mediaStream = others[index]?.getMediaStream() ?? null;
    };
    halts.push(await longestHaltUntilAnswered(bindAll));
    await Promise.all(tiles.map(firstPictureOf));
    // Read after all twelve pictures have come, so offers sent late in the binding count too.
    offers.push(performance.getEntriesByName(`${entrance.uri}/`).length);

    await firstPictureOf(tileOf(others[TILES]?.getMediaStream()));
    // Eleven ticks in each of five rounds give 55 samples, while the halts have one per round.
    for (let tick = 0; tick < ROUNDS; tick++) ticks.push(await scriptTimeOfTick(() => connection.updateStatistics()));
    VeskoSDK.exit2(session);
  }
  // For the offers the worst round counts, not the median: one round with two offers makes the
  // value 2.
  return [
    { name: 'Binding twelve tiles, longest halt', value: median(halts), unit: 'ms', against: FRAME_MS, limit: 1 },
    { name: 'Binding twelve tiles, offers', value: Math.max(...offers), unit: 'offers', against: 1, limit: 1 },
    { name: 'A statistics tick with 15 people, script', value: median(ticks), unit: 'ms', against: 4, limit: 1 },
  ];
}

/**
 * The longest time for which the page could do nothing else, from the work on until the engine gets the service's
 * answer. What follows is the start of a decoder for each picture, on other threads.
 */
async function longestHaltUntilAnswered(work: () => void): Promise<number> {
  const engine: { setRemoteDescription(answer: RTCSessionDescriptionInit): Promise<void> } =
    RTCPeerConnection.prototype;
  const { setRemoteDescription } = engine;
  const answered = new Promise<void>((resolve) => {
    // Reports the moment the answer is handed over, then passes the call on unchanged, so the
    // engine works as usual.
    engine.setRemoteDescription = function (answer) {
      resolve();
      return setRemoteDescription.call(this, answer);
    };
  });
  const { port1: turns, port2: nextTurn } = new MessageChannel();
  let longest = 0;
  let last = performance.now();
  // The port keeps sending itself messages, and a gap between two of them is time in which the
  // page could not turn to anything else. Messages at 0, 2, 30 and 31 ms give a longest halt of
  // 28.
  turns.onmessage = () => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    nextTurn.postMessage(null);
  };
  // Posted before `work`, so a synchronous `work` falls between `last` and the first message and
  // is counted in full.
  nextTurn.postMessage(null);
  work();
  await answered;
  engine.setRemoteDescription = setRemoteDescription;
  // The halt in which the answer arrived ends only with the next message. `onmessage` was set
  // first and so runs before this listener, which means `longest` is up to date here.
  await next(turns, 'message');
  turns.close();
  return longest;
}

/** From the arrival of the engine's reports on: gathering them happens on other threads. */
async function scriptTimeOfTick(tick: () => Promise<void>): Promise<number> {
  const { getStats } = RTCPeerConnection.prototype;
  let arrivedAt = 0;
  // Notes when the reports arrive. If a tick asks several times, the last arrival counts.
  RTCPeerConnection.prototype.getStats = async function (this: RTCPeerConnection) {
    const reports = await getStats.call(this);
    arrivedAt = performance.now();
    return reports;
  };
  const done = tick();
  // The replacement stands only while `tick` runs up to its first wait, so `getStats` has to be
  // called in that stretch to be noted.
  RTCPeerConnection.prototype.getStats = getStats;
  await done;
  return performance.now() - arrivedAt;
}

function tileOf(stream: HTMLVideoElement['mediaStream'] | undefined): HTMLVideoElement {
  return Object.assign(document.createElement('video'), { autoplay: true, mediaStream: stream });
}

function bindTiles(session: Session, count: number): HTMLVideoElement[] {
  return othersIn(session)
    .slice(0, count)
    .map((other) => tileOf(other.getMediaStream()));
}

function firstPictureOf(tile: HTMLVideoElement): Promise<unknown> {
  // Resolves with the next frame presented after the call; on a tile that already plays, that is a
  // later frame and not its first.
  return new Promise((resolve) => tile.requestVideoFrameCallback(resolve));
}
