import { firefoxVersion } from '../browserFacts';
import {
  appendLines,
  FIRST_RECEIVE_SECTION,
  formatsOf,
  getSsrcs,
  hasLine,
  mapMediaSections,
  payloadTypeOf,
  removeLines,
  type SectionPlan,
  splitSections,
  VIDEO_SEND_SECTIONS,
  withFormats,
} from './sections';

/** Rewrites the service's answer so that it fits the local description, which is not what the service saw. */
export function fixRemoteSdp(answer: string, localDescription: string, plan: SectionPlan): string {
  const localSections = splitSections(localDescription);
  return mapMediaSections(answer, (section, index) => {
    if (VIDEO_SEND_SECTIONS.includes(index)) {
      const fitted = plan.useVP9
        ? prefer(section, 'VP9')
        : prefer(prefer(withoutUnofferedLayers(section, localSections[index] ?? ''), 'VP8'), 'H264');
      return withStartBitrate(fitted, plan.sent.get(index)?.videoBuffer?.getBitrate());
    }
    const track = plan.received.get(index)?.track;
    if (track) track.ssrcs = getSsrcs(section);
    // A limit that comes back would throttle what we send: all sections share one transport.
    return index >= FIRST_RECEIVE_SECTION && section.startsWith('m=video') ? removeLines(section, 'b=TIAS:') : section;
  });
}

function withoutUnofferedLayers(section: string, localSection: string): string {
  if (hasLine(localSection, 'a=simulcast') || firefoxVersion() >= 110) return section;
  return removeLines(section, 'a=rid:[lmh]|a=simulcast');
}

function prefer(section: string, codec: string): string {
  const preferred = payloadTypeOf(section, codec);
  if (!preferred) return section;
  return withFormats(section, [preferred, ...formatsOf(section).filter((format) => format !== preferred)]);
}

/** Without congestion feedback the encoder would creep up from a low rate for many seconds. */
function withStartBitrate(section: string, bitrate = Infinity): string {
  const [format] = formatsOf(section);
  if (!Number.isFinite(bitrate) || !/^\d+$/.test(format ?? '')) return section;
  if (hasLine(section, `a=rtcp-fb:${format} transport-cc`)) return section;

  const parameter = `x-google-start-bitrate=${Math.trunc(bitrate / 1000)}`;
  const formatLine = new RegExp(`^a=fmtp:${format} .*`, 'm');
  return formatLine.test(section)
    ? section.replace(formatLine, (line) => `${line}; ${parameter}`)
    : appendLines(section, `a=fmtp:${format} ${parameter}`);
}
