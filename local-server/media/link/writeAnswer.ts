/*
 * Writes the SDP answer to a parsed offer: the session, the data channel, then one section for
 * each offered one, in the same order. The sections share one transport through BUNDLE, so each
 * repeats the same credentials, while the candidate stands only with the data channel.
 */
import { CODECS, type MediaSection, MID_EXTENSION, type Offer, RID_EXTENSION } from './readOffer';

export const SCTP_PORT = 5000;

export interface Address {
  host: string;
  port: number;
  usernameFragment: string;
  password: string;
  fingerprint: { algorithm: string; value: string };
}

/** Mirrors the offer with one format a section. `ssrcs` tells, section by section, under which number we send. */
export function writeAnswer(offer: Offer, address: Address, ssrcs: (number | undefined)[]): string {
  // `passive` leaves the start of the DTLS handshake to the client and has to agree with the
  // server role that `Transport` sets.
  const transport = (mid: string) => [
    'c=IN IP4 0.0.0.0',
    `a=mid:${mid}`,
    `a=ice-ufrag:${address.usernameFragment}`,
    `a=ice-pwd:${address.password}`,
    `a=fingerprint:${address.fingerprint.algorithm} ${address.fingerprint.value}`,
    'a=setup:passive',
  ];
  const lines = [
    'v=0',
    `o=- ${address.port} ${offer.version} IN IP4 ${address.host}`,
    's=-',
    't=0 0',
    'a=ice-lite',
    `a=group:BUNDLE ${[offer.dataMid, ...offer.sections.map(({ mid }) => mid)].join(' ')}`,
    'm=application 9 UDP/DTLS/SCTP webrtc-datachannel',
    ...transport(offer.dataMid),
    `a=candidate:1 1 udp 2130706431 ${address.host} ${address.port} typ host`,
    'a=end-of-candidates',
    `a=sctp-port:${SCTP_PORT}`,
    ...offer.sections.flatMap((section, index) => [
      `m=${section.kind} 9 UDP/TLS/RTP/SAVPF ${section.payloadType}`,
      ...transport(section.mid),
      ...format(section),
      ...(section.slot ? receiving(section) : sending(section, ssrcs[index])),
    ]),
  ];
  return `${lines.join('\r\n')}\r\n`;
}

/**
 * Picture sections announce the feedback that is in use: `Link` answers both kinds of nack with a
 * key frame, and `Intake` sends its allowed bitrate as goog-remb.
 */
function format({ kind, payloadType }: MediaSection): string[] {
  const feedback = kind === 'video' ? ['nack', 'nack pli', 'goog-remb'] : [];
  return [
    'a=rtcp-mux',
    `a=rtpmap:${payloadType} ${CODECS[kind]}`,
    ...feedback.map((name) => `a=rtcp-fb:${payloadType} ${name}`),
  ];
}

function receiving({ isActive, extensionIds, layerIds }: MediaSection): string[] {
  // Only offered extensions are confirmed, under the offer's own numbers, because `Intake` looks
  // them up by these in the packets.
  const extensions = [MID_EXTENSION, RID_EXTENSION].filter((name) => extensionIds.has(name));
  return [
    isActive ? 'a=recvonly' : 'a=inactive',
    ...extensions.map((name) => `a=extmap:${extensionIds.get(name)} ${name}`),
    ...layerIds.map((id) => `a=rid:${id} recv`),
    ...(layerIds.length > 0 ? [`a=simulcast:recv ${layerIds.join(';')}`] : []),
  ];
}

function sending({ label, kind }: MediaSection, ssrc: number | undefined): string[] {
  // Without an output the section still has to be written, since an answer needs as many `m=`
  // sections as its offer, in the same order.
  if (ssrc === undefined) return ['a=inactive'];
  return ['a=sendonly', `a=msid:${label} ${kind}-${ssrc}`, `a=ssrc:${ssrc} cname:${label}`];
}
