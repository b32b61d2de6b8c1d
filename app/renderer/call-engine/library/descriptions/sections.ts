import type { VideoBuffer } from '../streams/buffers';
import type { MediaStream } from '../streams/MediaStream';

/** Section 0 is the session's own part and 1 the data channel; four send slots follow, then what is received. */
export const DATA_CHANNEL_SECTION = 1;
export const FIRST_RECEIVE_SECTION = 6;
export const VIDEO_SEND_SECTIONS = [3, 5];

export interface SendSection {
  label: string;
  track: MediaStreamTrack | null;
  videoBuffer: VideoBuffer | null;
  hasEncodings(): boolean;
  configure(): void;
}

export interface ReceiveSection {
  track: MediaStreamTrack;
  stream: MediaStream;
}

/** What the connection uses its sections for right now, by index. Empty until the data channel is open. */
export interface SectionPlan {
  useVP9: boolean;
  sent: Map<number, SendSection>;
  received: Map<number, ReceiveSection>;
}

export function splitSections(sdp: string): string[] {
  return sdp.split(/^(?=m=)/m);
}

export function mapMediaSections(sdp: string, change: (section: string, index: number) => string): string {
  return splitSections(sdp)
    .map((section, index) => (index > DATA_CHANNEL_SECTION ? change(section, index) : section))
    .join('');
}

export function appendLines(section: string, ...lines: string[]): string {
  return section + lines.map((line) => `${line}\r\n`).join('');
}

/** `start` is a pattern for how the lines begin. */
export function removeLines(text: string, start: string): string {
  return text.replace(new RegExp(`^(?:${start}).*\\r?\\n`, 'gm'), '');
}

export function hasLine(section: string, start: string): boolean {
  return new RegExp(`^(?:${start})`, 'm').test(section);
}

export function getSsrcs(section: string): number[] {
  return [...section.matchAll(/^a=ssrc:(\d+)/gm)].map(([, ssrc]) => Number(ssrc));
}

export function payloadTypeOf(section: string, videoCodec: string): string | undefined {
  return new RegExp(`^a=rtpmap:(\\d+) ${videoCodec}/90000`, 'im').exec(section)?.[1];
}

export function formatsOf(section: string): string[] {
  return /^m=\S+ \S+ \S+ (.*)/.exec(section)?.[1]?.split(' ') ?? [];
}

export function withFormats(section: string, formats: string[]): string {
  return section.replace(/^(m=\S+ \S+ \S+) .*/, (_line, start) => [start, ...formats].join(' '));
}

export function randomSsrc(): number {
  return Math.trunc(4294967295 * Math.random());
}
