import {
  PictureLossIndication,
  ReceiverEstimatedMaxBitrate,
  type RtcpPacket,
  RtcpPayloadSpecificFeedback,
  RtcpRrPacket,
  type RtcpSrPacket,
  type RtpHeader,
  type RtpPacket,
} from 'werift';
import { Layer } from '../forwarding/Source';
import type { MediaParticipant, Sending } from '../MediaParticipant';
import { Reception } from './Reception';
import { type MediaSection, MID_EXTENSION, RID_EXTENSION } from './readOffer';

const OWN_SSRC = 1;
/** What a viewer's limit is held against. A sender without layers counts as the lowest. */
const BITRATE_BY_LAYER_ID: Record<string, number> = { l: 200_000, m: 1_000_000, h: 4_000_000 };
/** 8 Mbit/s: the loopback has no bottleneck to estimate. */
const ALLOWED_BITRATE = { brMantissa: 250_000, brExp: 5 };
/** A receiver report has five bits to count its blocks. */
const MOST_REPORT_BLOCKS = 31;

interface Inflow {
  mid: string;
  layerId: string;
  reception: Reception;
  /** Absent while the slot is inactive. */
  layer?: Layer;
}

/** Sorts what a client sends into his participant's sources, and reports back how it arrives. */
export class Intake {
  private slots: MediaSection[] = [];
  private readonly inflows = new Map<number, Inflow>();

  constructor(
    private readonly participant: MediaParticipant,
    private readonly sendRtcp: (packets: RtcpPacket[]) => void,
  ) {}

  setSlots(slots: MediaSection[]): void {
    this.slots = slots;
    const sending: Sending = { primary: { audio: false, video: false }, secondary: { audio: false, video: false } };
    for (const { slot = 'primary', kind, mid, isActive } of slots) {
      sending[slot][kind] = isActive;
      if (isActive) continue;
      this.participant.sources[slot][kind].setProducer();
      for (const inflow of this.inflows.values()) if (inflow.mid === mid) inflow.layer = undefined;
    }
    this.participant.setSending(sending);
  }

  take({ header, payload }: RtpPacket): void {
    const inflow = this.inflows.get(header.ssrc) ?? this.learn(header);
    const section = this.slots.find(({ mid }) => mid === inflow?.mid);
    inflow?.reception.count(header.sequenceNumber);
    if (!inflow || !section?.slot || !section.isActive) return;

    inflow.layer ??= new Layer(BITRATE_BY_LAYER_ID[inflow.layerId], () => {
      if (section.kind === 'video') this.requestKeyFrame(header.ssrc);
    });
    const { sequenceNumber, timestamp, marker } = header;
    const source = this.participant.sources[section.slot][section.kind];
    source.publish({ layer: inflow.layer, sequenceNumber, timestamp, marker, payload });
  }

  noteSenderReport({ ssrc, senderInfo }: RtcpSrPacket): void {
    this.inflows.get(ssrc)?.reception.noteSenderReport(senderInfo.ntpTimestamp);
  }

  /** Without these a sender never raises its bitrate, and its statistics know of no losses. */
  report(): void {
    const flowing = [...this.inflows].filter(([, { layer }]) => layer).slice(-MOST_REPORT_BLOCKS);
    if (flowing.length === 0) return;
    const ssrcFeedbacks = flowing.map(([ssrc]) => ssrc);
    const feedback = new ReceiverEstimatedMaxBitrate({
      ...ALLOWED_BITRATE,
      senderSsrc: OWN_SSRC,
      mediaSsrc: 0,
      ssrcNum: ssrcFeedbacks.length,
      ssrcFeedbacks,
    });
    this.sendRtcp([
      new RtcpRrPacket({ ssrc: OWN_SSRC, reports: flowing.map(([ssrc, { reception }]) => reception.report(ssrc)) }),
      new RtcpPayloadSpecificFeedback({ feedback }),
    ]);
  }

  private requestKeyFrame(mediaSsrc: number): void {
    const feedback = new PictureLossIndication({ senderSsrc: OWN_SSRC, mediaSsrc });
    this.sendRtcp([new RtcpRrPacket({ ssrc: OWN_SSRC }), new RtcpPayloadSpecificFeedback({ feedback })]);
  }

  /** Offers don't tell the layers' numbers. Packets name their section and layer, but only until they are reported. */
  private learn({ ssrc, extensions, sequenceNumber }: RtpHeader): Inflow | undefined {
    const read = ({ extensionIds }: MediaSection, name: string) =>
      extensions.find(({ id }) => id === extensionIds.get(name))?.payload.toString();
    const section = this.slots.find((candidate) => read(candidate, MID_EXTENSION) === candidate.mid);
    if (!section) return undefined;
    const layerId = read(section, RID_EXTENSION) ?? '';
    const inflow = { mid: section.mid, layerId, reception: new Reception(sequenceNumber) };
    this.inflows.set(ssrc, inflow);
    return inflow;
  }
}
