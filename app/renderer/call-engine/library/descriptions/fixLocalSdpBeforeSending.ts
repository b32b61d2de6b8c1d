/*
 * Turns the local description into the text for the service: host candidates go, and each section
 * after the data channel gets an msid that tells its use. Video send sections also announce layers
 * unless VP9 is on, and received video carries the stream's limits. Sections meet the plan by
 * index alone. On the way the code also fills track.ssrcs and may call configure().
 */
import {
  appendLines,
  getSsrcs,
  hasLine,
  mapMediaSections,
  type ReceiveSection,
  randomSsrc,
  removeLines,
  type SectionPlan,
  type SendSection,
  VIDEO_SEND_SECTIONS,
} from './sections';

/** Rewrites the local description into what the service expects: it learns from the labels what goes where. */
export function fixLocalSdpBeforeSending(description: string, { useVP9, sent, received }: SectionPlan): string {
  return mapMediaSections(removeLines(description, 'a=candidate:.*typ host'), (section, index) => {
    const slot = sent.get(index);
    if (!slot) return describeReceived(section, index, received.get(index));

    // Read before announceLayers appends its random sources, so the track keeps just those already
    // in the description.
    if (slot.track) slot.track.ssrcs = getSsrcs(section);
    const named = withMsid(section, slot.track ? `${slot.label} ${slot.track.id}` : unusedMsid(index));
    if (useVP9 || !VIDEO_SEND_SECTIONS.includes(index)) return named;

    const layered = announceLayers(named, slot);
    // Layers that come from groups of sources exist only now that the description is set.
    if (slot.videoBuffer && hasLine(layered, 'a=ssrc-group:SIM')) slot.configure();
    return layered;
  });
}

function unusedMsid(index: number): string {
  return `- ${index - 1}`;
}

function withMsid(section: string, msid: string): string {
  // The new line goes right after a=mid, so a section without a=mid ends up with no msid. The
  // replacement is a function because a `$` in a label would be special in a replacement string.
  return section.replace(/^a=msid:.*\r?\n/m, '').replace(/^a=mid:.*\r?\n/m, (line) => `${line}a=msid:${msid}\r\n`);
}

/** The service wants to hear of three layers from the start, also for a slot that sends nothing yet. */
function announceLayers(section: string, slot: SendSection): string {
  if (hasLine(section, 'a=simulcast|a=ssrc-group:SIM')) return section;
  if (slot.hasEncodings()) {
    return appendLines(section, 'a=rid:l send', 'a=rid:m send', 'a=rid:h send', 'a=simulcast:send ~l;~m;h');
  }
  // Six numbers in all: FID pairs each layer's media source with a repair source, while SIM lists
  // just the three media sources.
  const layers = [randomSsrc(), randomSsrc(), randomSsrc()];
  const groups = layers.flatMap((media) => {
    const repair = randomSsrc();
    return [`a=ssrc-group:FID ${media} ${repair}`, ...namelessSource(media), ...namelessSource(repair)];
  });
  return appendLines(section, ...groups, `a=ssrc-group:SIM ${layers.join(' ')}`);
}

function namelessSource(ssrc: number): string[] {
  return ['cname:-', 'msid:- -', 'mslabel:-', 'label:-'].map((attribute) => `a=ssrc:${ssrc} ${attribute}`);
}

function describeReceived(section: string, index: number, use: ReceiveSection | undefined): string {
  if (!use) return withMsid(section, unusedMsid(index));
  const { stream, track } = use;
  const named = withMsid(section, `${stream.getLabel()} ${track.id}`);
  if (track.kind !== 'video') return named;

  const bitrate = stream.getMaxVideoBitrate();
  // A missing limit is written as 0: an area of 921600 with an unlimited rate gives `921600@0`.
  const orZero = (limit: number) => (Number.isFinite(limit) ? limit : 0);
  return appendLines(
    named,
    ...(Number.isFinite(bitrate) ? [`b=TIAS:${bitrate}`] : []),
    `a=x-preferences:${orZero(stream.getMaxVideoFrameArea())}@${orZero(stream.getMaxVideoFrameRate())}`,
  );
}
