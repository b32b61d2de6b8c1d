import { codecPreferences } from '../descriptions/codecs';
import { DATA_CHANNEL_SECTION } from '../descriptions/sections';
import type { StreamKind } from '../streams/kinds';
import { WebRtcTransceiver } from './WebRtcTransceiver';

/** The engine halts the page for a millisecond or two with each, and a screen of new tiles wants dozens. */
const MOST_ADDED_IN_A_TURN = 4;

/** The transceivers of one peer connection. None can be removed, so released ones are used again. */
export class Transceivers {
  private lastSdpSectionIndex = DATA_CHANNEL_SECTION;
  private addedInTurn = 0;
  private readonly inactive: Record<StreamKind, WebRtcTransceiver[]> = { audio: [], video: [] };

  constructor(
    private readonly pc: RTCPeerConnection,
    private readonly onError: (error: unknown) => void,
  ) {}

  addSendSlot(kind: StreamKind, useVP9: boolean): WebRtcTransceiver {
    return this.add(kind, kind === 'audio' ? createAudioTransceiverInit() : createVideoTransceiverInit(useVP9));
  }

  startTurn(): void {
    this.addedInTurn = 0;
  }

  /** Null when this turn has added its share: the next one has to ask again. */
  acquireTransceiver(kind: StreamKind): WebRtcTransceiver | null {
    const released = this.inactive[kind].pop();
    released?.setDirection('recvonly');
    if (released || this.addedInTurn >= MOST_ADDED_IN_A_TURN) return released ?? null;
    return this.add(kind, { direction: 'recvonly' });
  }

  releaseTransceiver(transceiver: WebRtcTransceiver): void {
    transceiver.setDirection('inactive');
    this.inactive[transceiver.getMediaType()].push(transceiver);
  }

  private add(kind: StreamKind, init: RTCRtpTransceiverInit): WebRtcTransceiver {
    this.addedInTurn++;
    const added = this.pc.addTransceiver(kind, init);
    const transceiver = new WebRtcTransceiver(added, kind, ++this.lastSdpSectionIndex, this.onError);
    transceiver.setCodecPreferences(codecPreferences[kind]);
    return transceiver;
  }
}

function createAudioTransceiverInit(): RTCRtpTransceiverInit {
  return { direction: 'inactive' };
}

function createVideoTransceiverInit(useVP9: boolean): RTCRtpTransceiverInit {
  const layer = (scaleResolutionDownBy: number, rid?: string) => ({ rid, active: false, scaleResolutionDownBy });
  return { direction: 'inactive', sendEncodings: useVP9 ? [layer(1)] : [layer(4, 'l'), layer(2, 'm'), layer(1, 'h')] };
}
