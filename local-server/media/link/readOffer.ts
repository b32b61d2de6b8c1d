/*
 * Parses an SDP offer into the values from which a link and its answer are made. The text is cut
 * at its `m=` lines: the data channel must come first, and the position of each further section
 * decides whether the client sends or receives on it. A required line that is missing makes the
 * whole offer invalid.
 */
import { invalid } from '../../core';
import type { Limits } from '../forwarding/chooseLayer';
import type { MediaKind } from '../forwarding/Source';
import type { StreamName } from '../MediaParticipant';

export const CODECS = { audio: 'opus/48000/2', video: 'VP8/90000' };
export const MID_EXTENSION = 'urn:ietf:params:rtp-hdrext:sdes:mid';
export const RID_EXTENSION = 'urn:ietf:params:rtp-hdrext:sdes:rtp-stream-id';

/** The client's own streams stand first, each as sound and picture. */
const SLOTS: StreamName[] = ['primary', 'primary', 'secondary', 'secondary'];

export interface MediaSection {
  kind: MediaKind;
  mid: string;
  payloadType: number;
  /**
   * True for `sendonly` on a slot and for `recvonly` elsewhere; another direction, even
   * `sendrecv`, counts as inactive.
   */
  isActive: boolean;
  /** For the four sections on which the client sends. */
  slot?: StreamName;
  layerIds: string[];
  extensionIds: Map<string, number>;
  /** For the others: what the client wants on them, and how much of it. */
  label: string;
  limits: Limits;
}

export interface Offer {
  /** Grows with each offer of a connection. */
  version: number;
  usernameFragment: string;
  password: string;
  fingerprint: { algorithm: string; value: string };
  dataMid: string;
  sections: MediaSection[];
}

export function readOffer(sdp: string): Offer {
  // The lookahead leaves each `m=` line at the head of its piece. The session lines before the
  // first one are skipped here, but `need(sdp, ...)` still searches them.
  const [, data = '', ...media] = sdp.split(/^(?=m=)/m);
  if (!data.startsWith('m=application')) throw invalid('An offer begins with its data channel');
  const [algorithm = '', value = ''] = need(sdp, /^a=fingerprint:(\S+ \S+)/m).split(' ');
  return {
    version: Number(need(sdp, /^o=\S+ \S+ (\d+)/m)),
    usernameFragment: need(sdp, /^a=ice-ufrag:(\S+)/m),
    password: need(sdp, /^a=ice-pwd:(\S+)/m),
    fingerprint: { algorithm, value },
    dataMid: need(data, /^a=mid:(\S+)/m),
    sections: media.map((section, index) => readSection(section, SLOTS[index])),
  };
}

function readSection(section: string, slot?: StreamName): MediaSection {
  const kind = need(section, /^m=(audio|video) /) as MediaKind;
  // A line that is missing, or that says 0, gives Infinity and so no limit.
  const limit = (pattern: RegExp) => Number(pattern.exec(section)?.[1]) || Infinity;
  // `\S*` passes over a direction behind the number, as in `3/sendonly`.
  const extensions = [...section.matchAll(/^a=extmap:(\d+)\S* (\S+)/gm)];
  return {
    kind,
    mid: need(section, /^a=mid:(\S+)/m),
    payloadType: Number(need(section, new RegExp(`^a=rtpmap:(\\d{1,3}) ${CODECS[kind]}`, 'im'))),
    isActive: (slot ? /^a=sendonly/m : /^a=recvonly/m).test(section),
    slot,
    layerIds: [...section.matchAll(/^a=rid:(\w+) send/gm)].map(([, id = '']) => id),
    extensionIds: new Map(extensions.map(([, id, name = '']) => [name, Number(id)])),
    label: /^a=msid:(\S+)/m.exec(section)?.[1] ?? '',
    limits: { bitrate: limit(/^b=TIAS:(\d+)/m), area: limit(/^a=x-preferences:(\d+)/m) },
  };
}

function need(text: string, pattern: RegExp): string {
  const value = pattern.exec(text)?.[1];
  if (value === undefined) throw invalid(`The offer lacks a line like ${pattern.source}`);
  return value;
}
