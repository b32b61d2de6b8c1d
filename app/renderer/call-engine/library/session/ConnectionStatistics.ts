/*
 * Turns the two ends of a network path, given as WebRTC stats reports, into plain fields with
 * getters and a text form. A missing end or value becomes 'none' or 0, so readers need no null
 * checks.
 */
import type { StatsReport } from '../streams/counters';
import { describeRecord } from '../streams/statistics';

/** The network path that the media take. Made without candidates, it says that none is known. */
export class ConnectionStatistics {
  /**
   * The time at which this object was made, not that of the reports.
   */
  readonly timestamp = Date.now();
  readonly protocol: string;
  readonly localAddress: string;
  readonly localPort: number;
  readonly remoteAddress: string;
  readonly remotePort: number;

  constructor(local?: StatsReport, remote?: StatsReport) {
    this.protocol = local?.protocol ?? 'none';
    // A report may carry its address as `ip` instead of `address`; the latter is preferred.
    this.localAddress = local?.address ?? local?.ip ?? 'none';
    this.localPort = local?.port ?? 0;
    this.remoteAddress = remote?.address ?? remote?.ip ?? 'none';
    this.remotePort = remote?.port ?? 0;
  }

  getTimestamp(): number {
    return this.timestamp;
  }

  getProtocol(): string {
    return this.protocol;
  }

  getLocalAddress(): string {
    return this.localAddress;
  }

  getLocalPort(): number {
    return this.localPort;
  }

  getRemoteAddress(): string {
    return this.remoteAddress;
  }

  getRemotePort(): number {
    return this.remotePort;
  }

  /**
   * Lists the object's own fields in the order of their declaration, so a new field shows up here
   * by itself.
   */
  toString(): string {
    return describeRecord(Object.entries(this).map(([name, value]) => `${name}: ${value},`));
  }
}
