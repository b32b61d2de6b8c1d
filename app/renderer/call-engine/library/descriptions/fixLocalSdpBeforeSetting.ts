import { firefoxVersion } from '../browserFacts';
import {
  appendLines,
  formatsOf,
  hasLine,
  mapMediaSections,
  payloadTypeOf,
  randomSsrc,
  removeLines,
  type SectionPlan,
  VIDEO_SEND_SECTIONS,
  withFormats,
} from './sections';

/** Rewrites a fresh offer before it becomes the local description. */
export function fixLocalSdpBeforeSetting(offer: string, { useVP9 }: Pick<SectionPlan, 'useVP9'>): string {
  return mapMediaSections(offer, (original, index) => {
    let section = original;
    if (!useVP9 && VIDEO_SEND_SECTIONS.includes(index)) section = addSimulcastGroups(section);
    if (section.startsWith('m=video')) section = removeRetransmissionOfCorrection(section);
    // Reference times from the receiver give a round-trip time also to somebody who only listens.
    const needsReferenceTimes = !firefoxVersion() && !hasLine(section, 'a=rtcp-fb:\\S+ rrtr');
    return needsReferenceTimes ? appendLines(section, 'a=rtcp-fb:* rrtr') : section;
  });
}

/** An engine that offers no simulcast by itself sends three layers when it finds three groups of sources. */
function addSimulcastGroups(section: string): string {
  const [, media, repair] = /^a=ssrc-group:FID (\d+) (\d+)/m.exec(section) ?? [];
  if (!media || hasLine(section, 'a=simulcast|a=ssrc-group:SIM')) return section;

  const sourceLines = section.match(/^a=ssrc[:-].*/gm) ?? [];
  const copies = [randomSsrc(), randomSsrc()];
  const copiedLines = copies.flatMap((newMedia) => {
    const newRepair = randomSsrc();
    const renumber = (number: string) => String(number === media ? newMedia : number === repair ? newRepair : number);
    return sourceLines.map((line) => line.replace(/\d+/g, renumber));
  });
  return appendLines(section, ...copiedLines, `a=ssrc-group:SIM ${media} ${copies.join(' ')}`);
}

function removeRetransmissionOfCorrection(section: string): string {
  const correction = payloadTypeOf(section, 'ulpfec');
  const retransmission = correction && new RegExp(`^a=fmtp:(\\d+) apt=${correction}\\b`, 'm').exec(section)?.[1];
  if (!retransmission) return section;
  const formats = formatsOf(section).filter((format) => format !== retransmission);
  return removeLines(withFormats(section, formats), `a=(?:rtpmap|fmtp):${retransmission} `);
}
