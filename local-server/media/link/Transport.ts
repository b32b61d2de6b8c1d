import { setTimeout as pause } from 'node:timers/promises';
import {
  RTCDataChannel,
  RTCDataChannelParameters,
  RTCDtlsTransport,
  RTCIceGatherer,
  RTCIceTransport,
  RTCSctpTransport,
  type RtcpPacket,
  type RtpHeader,
  type RtpPacket,
} from 'werift';
import type { Offer } from './readOffer';
import { type Address, SCTP_PORT } from './writeAnswer';

const LOOPBACK = '127.0.0.1';
const AES_GCM_PROFILE = 7;
/** A client checks its path every few seconds. A page that was closed says nothing else. */
const SILENCE_LIMIT_MS = 10_000;
/** A socket that is closed at once swallows the last words. */
const LAST_WORDS_MS = 100;
/** On a busy machine they get lost, and are sent again after a second. */
const FAREWELL_LIMIT_MS = 1500;

const certificate = await RTCDtlsTransport.SetupCertificate();

interface TransportEvents {
  /** Whether every packet is lost on its way. */
  isCutOff(): boolean;
  onOpen(): void;
  onLost(): void;
  onRtp(packet: RtpPacket): void;
  onRtcp(packet: RtcpPacket): void;
}

/** The encrypted line to one client, on a port of its own on the loopback address. */
export class Transport {
  readonly address: Promise<Address>;
  private readonly ice: RTCIceTransport;
  private readonly dtls: RTCDtlsTransport;
  private readonly sctp = new RTCSctpTransport(SCTP_PORT);
  private readonly channel: RTCDataChannel;
  private readonly silence: NodeJS.Timeout;

  constructor(
    offer: Offer,
    private readonly events: TransportEvents,
  ) {
    this.silence = setTimeout(events.onLost, SILENCE_LIMIT_MS);
    this.ice = new RTCIceTransport(
      new RTCIceGatherer({
        // A full agent would ask a public STUN server. This one learns the client's address from its checks.
        iceLite: true,
        useIpv4: false,
        useIpv6: false,
        additionalHostAddresses: [LOOPBACK],
        interfaceAddresses: { udp4: LOOPBACK },
        filterStunResponse: (check) => {
          const username = `${this.ice.localParameters.usernameFragment}:${offer.usernameFragment}`;
          const isOurClient = check.getAttributeValue('USERNAME') === username;
          if (!isOurClient || events.isCutOff()) return false;
          this.silence.refresh();
          return true;
        },
      }),
    );
    const { connection } = this.ice;
    const send = connection.send.bind(connection);
    connection.send = async (packet) => {
      if (!events.isCutOff()) await send(packet);
    };
    this.ice.setRemoteParams({ iceLite: false, usernameFragment: offer.usernameFragment, password: offer.password });

    this.dtls = new RTCDtlsTransport({}, this.ice, certificate, [AES_GCM_PROFILE]);
    this.dtls.role = 'server';
    this.dtls.setRemoteParams({ fingerprints: [offer.fingerprint], role: 'client' });
    this.dtls.onRtp.subscribe((packet) => events.isCutOff() || events.onRtp(packet));
    this.dtls.onRtcp.subscribe(events.onRtcp);

    this.sctp.setDtlsTransport(this.dtls);
    this.sctp.setRemotePort(SCTP_PORT);
    this.channel = new RTCDataChannel(this.sctp, new RTCDataChannelParameters({ negotiated: true, id: 1 }));
    this.channel.stateChanged.subscribe((state) => {
      if (state === 'open') events.onOpen();
      if (state === 'closed') events.onLost();
    });

    this.address = this.listen();
    this.address.then(() => this.connect()).catch(events.onLost);
  }

  send(text: string): void {
    if (this.channel.readyState === 'open') this.channel.send(text);
  }

  sendRtp(payload: Buffer, header: RtpHeader): void {
    if (this.dtls.state === 'connected') void this.dtls.sendRtp(payload, header);
  }

  sendRtcp(packets: RtcpPacket[]): void {
    if (this.dtls.state === 'connected') this.dtls.sendRtcp(packets).catch(this.events.onLost);
  }

  async close(lastWords?: string): Promise<void> {
    clearTimeout(this.silence);
    if (lastWords && this.channel.readyState === 'open') {
      // The end of the association would overtake them. Whoever has read them closes the channel.
      const farewell = this.channel.stateChanged.watch((state) => state === 'closed', FAREWELL_LIMIT_MS);
      this.send(lastWords);
      await farewell.catch(() => {});
    }
    await Promise.allSettled([this.address, this.sctp.stop(), pause(LAST_WORDS_MS)]);
    await Promise.allSettled([this.dtls.stop()]);
  }

  private async listen(): Promise<Address> {
    await this.ice.gather();
    const [candidate] = this.ice.localCandidates;
    const [fingerprint] = certificate.getFingerprints();
    if (!candidate || !fingerprint) throw new Error('The media service cannot listen on the loopback address');
    const { usernameFragment, password } = this.ice.localParameters;
    return { host: candidate.ip, port: candidate.port, usernameFragment, password, fingerprint };
  }

  private async connect(): Promise<void> {
    await this.ice.start();
    await this.dtls.start();
    await this.sctp.start(SCTP_PORT);
  }
}
