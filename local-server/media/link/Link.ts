/*
 * Ties a client's peer connection to the conference. What the transport receives goes to the
 * intake, and what the client wants to hear or see goes out through one output per section. Each
 * offer replaces the slots and outputs but keeps the transport. Received media and the opening or
 * loss of the transport count only while this link is the participant's current line.
 */
import {
  GenericNack,
  PictureLossIndication,
  type RtcpPacket,
  RtcpPayloadSpecificFeedback,
  RtcpSrPacket,
  RtcpTransportLayerFeedback,
  RtpHeader,
} from 'werift';
import { CODE, Refusal } from '../../core';
import { Output } from '../forwarding/Output';
import type { MediaConference } from '../MediaConference';
import type { CloseCode, Line, MediaParticipant } from '../MediaParticipant';
import { Intake } from './Intake';
import type { MediaSection, Offer } from './readOffer';
import { Transport } from './Transport';
import { writeAnswer } from './writeAnswer';

const REPORT_PERIOD_MS = 500;

/** One peer connection of a client. Its participant is online from the opening of the data channel until it ends. */
export class Link implements Line {
  readonly isLink = true;
  readonly usernameFragment: string;
  private readonly transport: Transport;
  private readonly intake: Intake;
  private readonly reporting: NodeJS.Timeout;
  /** By the position of their section. */
  private outputs: (Output | undefined)[] = [];
  private offerVersion = 0;

  constructor(
    private readonly conference: MediaConference,
    private readonly participant: MediaParticipant,
    firstOffer: Offer,
  ) {
    this.usernameFragment = firstOffer.usernameFragment;
    // The callback reads `this.transport` only when it is called, so the intake can be built
    // before the transport is assigned.
    this.intake = new Intake(participant, (packets) => this.transport.sendRtcp(packets));
    this.transport = new Transport(firstOffer, {
      isCutOff: () => participant.isCutOff,
      onOpen: () => this.isCurrent && participant.goOnline(),
      onLost: () => this.isCurrent && void participant.hangUp(),
      onRtp: (packet) => {
        if (this.isCurrent) this.intake.take(packet);
      },
      onRtcp: (packet) => this.takeFeedback(packet),
    });
    this.reporting = setInterval(() => this.intake.report(), REPORT_PERIOD_MS);
    participant.takeLine(this);
  }

  async answer(offer: Offer): Promise<string> {
    // Another link or a newer offer may come in during this wait, so both are checked after it.
    // Once version 4 is taken, 3 is refused, but 4 may be answered again.
    const address = await this.transport.address;
    if (!this.isCurrent || offer.version < this.offerVersion) {
      throw new Refusal(409, CODE.invalidInput, 'The offer is out of date');
    }
    this.offerVersion = offer.version;
    this.intake.setSlots(offer.sections.filter(({ slot }) => slot));

    const former = this.outputs;
    this.outputs = offer.sections.map((section, index) => this.serve(section, former[index]));
    // `serve` hands back the former output where the source stayed the same. The comparison spares
    // those and stops the ones that were replaced or dropped.
    for (const [index, output] of former.entries()) if (output !== this.outputs[index]) output?.stop();
    const ssrcs = this.outputs.map((output) => output?.ssrc);
    return writeAnswer(offer, address, ssrcs);
  }

  send(text: string): void {
    this.transport.send(text);
  }

  end(code?: CloseCode): Promise<void> {
    clearInterval(this.reporting);
    // `splice(0)` empties the list as well, so a second call stops no output twice and late
    // feedback finds none.
    for (const output of this.outputs.splice(0)) output?.stop();
    return this.transport.close(code);
  }

  private get isCurrent(): boolean {
    return this.participant.line === this;
  }

  private serve({ slot, isActive, label, kind, limits, payloadType }: MediaSection, former?: Output) {
    // Sections with a slot carry the client's own media and get no output. The same goes for
    // inactive ones and for labels without a source, which the answer then marks as inactive.
    const source = !slot && isActive ? this.conference.sourceOf(label, kind, this.participant) : undefined;
    if (!source) return undefined;
    if (source === former?.source) {
      former.setLimits(limits);
      return former;
    }
    // The output supplies its own ssrc; the payload type is the one the client offered for this
    // section.
    return new Output(source, kind, limits, ({ payload, ...numbers }, ssrc) =>
      this.transport.sendRtp(payload, new RtpHeader({ ...numbers, ssrc, payloadType })),
    );
  }

  /** No packets are kept to be sent again, so a lost one is healed like a lost picture: by a key frame. */
  private takeFeedback(packet: RtcpPacket): void {
    if (packet instanceof RtcpSrPacket) this.intake.noteSenderReport(packet);
    if (!(packet instanceof RtcpPayloadSpecificFeedback || packet instanceof RtcpTransportLayerFeedback)) return;
    const { feedback } = packet;
    if (feedback instanceof PictureLossIndication) this.outputOf(feedback.mediaSsrc)?.requestKeyFrame();
    if (feedback instanceof GenericNack) this.outputOf(feedback.mediaSourceSsrc)?.requestKeyFrame();
  }

  private outputOf(ssrc: number): Output | undefined {
    return this.outputs.find((output) => output?.ssrc === ssrc);
  }
}
