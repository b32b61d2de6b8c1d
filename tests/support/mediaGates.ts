import type { RunningApp } from './RunningApp';

/** What the page asks of the browser between a click and a device. */
export type Gate =
  'device list' | 'capture' | 'noise filter' | 'permissions' | 'background picture' | 'background model';
export type Mishap = 'held' | 'fails';
type Device = 'microphone' | 'camera';
/** What a tool shows, and in brackets how many tracks are live if that is not what it shows. */
type Look = Record<Device, string>;

interface MediaGates {
  close(gate: Gate, mishap: Mishap): void;
  /** Resolves when everything that was held has arrived. */
  open(): Promise<void>;
  /** Somebody waits at a closed gate. */
  readonly isHolding: boolean;
  look(): Look;
  /** What was painted and not true. */
  lies: string[];
}

declare global {
  var mediaGates: MediaGates;
  /** Bytes of sound and picture that have come from others. */
  var countReceived: () => Promise<Record<Device, number>>;
}

/**
 * From now on the page's calls to the browser wait or fail as told, every track that it captures is remembered, and the
 * tools of the call are held against them at each frame.
 */
export async function installMediaGates({ page }: RunningApp): Promise<void> {
  await page.evaluate(() => {
    const mishaps = new Map<Gate, Mishap>();
    const tracks: MediaStreamTrack[] = [];
    const lies: string[] = [];
    const underWay = new Set<Promise<unknown>>();
    let letThrough: (() => void)[] = [];

    const pass = async (gate: Gate) => {
      const mishap = mishaps.get(gate);
      if (mishap === 'held') await new Promise<void>((resolve) => letThrough.push(resolve));
      if (mishap === 'fails') throw new DOMException(`The ${gate} fails`, 'NotReadableError');
    };
    const guard = <Owner extends object>(owner: Owner, name: keyof Owner & string, gate: Gate) => {
      const own = owner[name] as (...given: unknown[]) => unknown;
      Object.defineProperty(owner, name, {
        value(...given: unknown[]) {
          const call = pass(gate).then(async () => {
            const result = await own.apply(this, given);
            if (result instanceof MediaStream) tracks.push(...result.getTracks());
            return result;
          });
          underWay.add(call);
          const forget = () => underWay.delete(call);
          call.then(forget, forget);
          return call;
        },
      });
    };
    guard(MediaDevices.prototype, 'enumerateDevices', 'device list');
    guard(MediaDevices.prototype, 'getUserMedia', 'capture');
    guard(AudioWorklet.prototype, 'addModule', 'noise filter');
    guard(Permissions.prototype, 'query', 'permissions');
    guard(HTMLImageElement.prototype, 'decode', 'background picture');
    const { postMessage } = Worker.prototype;
    Worker.prototype.postMessage = function (...given: unknown[]) {
      pass('background model').then(
        () => postMessage.apply(this, given as Parameters<typeof postMessage>),
        (error) => this.dispatchEvent(new MessageEvent('message', { data: { failure: String(error) } })),
      );
    };

    const lookAt = (device: Device) => {
      const tool = document.querySelector(
        `.conference-modal .conference-tools__item--${device} .conference-tools__link`,
      );
      const shown = tool?.classList.contains(`conference-tools__link--${device}`) ? 'on' : 'off';
      const use = tool?.ariaBusy === 'true' ? 'opening' : shown;
      const live = tracks.filter(
        ({ kind, readyState, enabled }) =>
          kind === (device === 'camera' ? 'video' : 'audio') && readyState === 'live' && enabled,
      ).length;
      const isTrue = use === 'opening' ? live <= 1 : live === Number(use === 'on');
      return isTrue ? use : `${use} (${live} live)`;
    };
    const look = () => ({ microphone: lookAt('microphone'), camera: lookAt('camera') });
    const watch = () => {
      for (const [device, use] of Object.entries(look())) if (use.includes('live')) lies.push(`${device} ${use}`);
      requestAnimationFrame(watch);
    };
    watch();

    globalThis.mediaGates = {
      close: (gate, mishap) => void mishaps.set(gate, mishap),
      async open() {
        mishaps.clear();
        const late = [...underWay];
        for (const resume of letThrough) resume();
        letThrough = [];
        await Promise.allSettled(late);
      },
      get isHolding() {
        return letThrough.length > 0;
      },
      look,
      lies,
    };
  });
}

/** Before the call: nobody can reach its connection later. */
export async function countMedia({ page }: RunningApp): Promise<void> {
  await page.evaluate(() => {
    const links: RTCPeerConnection[] = [];
    globalThis.RTCPeerConnection = class extends RTCPeerConnection {
      constructor(settings?: RTCConfiguration) {
        super(settings);
        links.push(this);
      }
    };
    globalThis.countReceived = async () => {
      const sums = { microphone: 0, camera: 0 };
      for (const link of links.filter(({ connectionState }) => connectionState !== 'closed')) {
        for (const { type, kind, bytesReceived } of (await link.getStats()).values()) {
          if (type === 'inbound-rtp') sums[kind === 'audio' ? 'microphone' : 'camera'] += bytesReceived;
        }
      }
      return sums;
    };
  });
}
