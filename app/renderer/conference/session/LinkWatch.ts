import type { Conference, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { addToast, removeToast } from '../../components/kit/toasts';
import { CHAT_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

const TICK_MS = 1000;
/** Who switches a microphone off on a slow line falls silent before it is known why. */
const SILENT_TICKS = 3;

interface WatchedCall {
  readonly model: ConferenceModel;
  readonly state: ConferenceStateModel;
  /** Aborts at the end of the call. */
  readonly signal: AbortSignal;
}

/** Says so while nothing comes through: from the service, or in a call of two from the other one. */
export class LinkWatch {
  private isSilent = false;
  private ticksWithoutOther = 0;
  private toastId?: string;
  /** The sounds and pictures of which something has come: on a slow line they are announced long before. */
  private readonly begun = new WeakSet<object>();

  constructor(private readonly call: WatchedCall) {}

  start(conference: Conference): void {
    const timer = setInterval(() => this.lookForOther(conference), TICK_MS);
    this.call.signal.addEventListener('abort', () => {
      clearInterval(timer);
      this.show(false);
    });
  }

  /** Of the way to the service. */
  handleSilence(isSilent: boolean): void {
    this.isSilent = isSilent;
    this.update();
  }

  private lookForOther(conference: Conference): void {
    const { model } = this.call;
    const isOfTwo = model.isBetweenTwo && model.get('typeUnion') === CHAT_TYPES.PRIVATE;
    const isMissing = isOfTwo && !this.isThere(conference);
    this.ticksWithoutOther = isMissing ? this.ticksWithoutOther + 1 : 0;
    this.update();
  }

  /** Whoever sends nothing at all is taken at the service's word. */
  private isThere(conference: Conference): boolean {
    const [other] = conference.getParticipants();
    const stream = other?.getMediaStream();
    if (!stream) return false;
    const flows = [
      { buffer: stream.audioBuffer, isFlowing: stream.getAudioStatistics().bitrate > 0 },
      { buffer: stream.videoBuffer, isFlowing: stream.getVideoStatistics().bitrate > 0 },
    ];
    for (const { buffer, isFlowing } of flows) if (buffer && isFlowing) this.begun.add(buffer);
    const awaited = flows.filter(({ buffer }) => buffer && this.begun.has(buffer));
    return awaited.length === 0 || awaited.some(({ isFlowing }) => isFlowing);
  }

  private update(): void {
    if (!this.call.signal.aborted) this.show(this.isSilent || this.ticksWithoutOther >= SILENT_TICKS);
  }

  private show(isConnecting: boolean): void {
    if (isConnecting === Boolean(this.call.state.get('isConnecting'))) return;
    this.call.state.set({ isConnecting });
    if (this.toastId) removeToast(this.toastId);
    const children = localizationManager.get('call-connect');
    this.toastId = isConnecting ? addToast({ children, isLoading: true, isAutoCloseable: false }) : undefined;
  }
}
