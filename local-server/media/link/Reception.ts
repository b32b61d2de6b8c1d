/*
 * Turns the sequence numbers of arriving packets into loss figures. `report` also closes an
 * interval: it stores the totals, so the next `fractionLost` covers only what came since.
 */
import { RtcpReceiverInfo } from 'werift';

/** Counts one sender's packets, for the reports of RFC 3550, 6.4. */
export class Reception {
  /** Counts on where the packets' own numbers wrap. */
  private highest: number;
  private received = 0;
  private reported = { expected: 0, lost: 0 };
  private senderReport?: { stamp: number; arrivedAt: number };

  constructor(private readonly first: number) {
    this.highest = first;
  }

  count(sequenceNumber: number): void {
    // Distance modulo 65536: from 65535 to 0 is 1 ahead, so `highest` goes on to 65536. From 10
    // back to 9 is 65535, which counts as late and leaves `highest` alone.
    const ahead = (sequenceNumber - this.highest) & 0xffff;
    if (ahead < 0x8000) this.highest += ahead;
    this.received += 1;
  }

  noteSenderReport(ntpTimestamp: bigint): void {
    this.senderReport = { stamp: Number((ntpTimestamp >> 16n) & 0xffffffffn), arrivedAt: performance.now() };
  }

  report(ssrc: number): RtcpReceiverInfo {
    const { reported, senderReport } = this;
    const expected = this.highest - this.first + 1;
    const lost = Math.max(expected - this.received, 0);
    // With 20 more expected and 5 more lost since the last report, the share is 5/20, sent as 64
    // of 256.
    const lostShare = Math.max(lost - reported.lost, 0) / Math.max(expected - reported.expected, 1);
    this.reported = { expected, lost };
    return new RtcpReceiverInfo({
      ssrc,
      fractionLost: Math.min(Math.floor(256 * lostShare), 255),
      packetsLost: Math.min(lost, 0x7fffff),
      highestSequence: this.highest >>> 0,
      jitter: 0,
      lsr: senderReport?.stamp ?? 0,
      dlsr: senderReport ? Math.floor((performance.now() - senderReport.arrivedAt) * 65.536) >>> 0 : 0,
    });
  }
}
