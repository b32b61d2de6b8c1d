/*
 * Assigns statistics reports to media streams by way of the SDP sections in use. `streamFinder`
 * indexes the sections by mid, track id and SSRC; `sortReports` then walks the reports once,
 * collects those about media by stream and picks out the selected candidate pair, which ends each
 * stream's list.
 */
import type { StatsReport } from '../streams/counters';
import type { MediaStream } from '../streams/MediaStream';

const STREAM_REPORT_TYPES = new Set(['track', 'media-source', 'outbound-rtp', 'remote-inbound-rtp', 'inbound-rtp']);

export interface UsedSection {
  index: number;
  track: MediaStreamTrack | null;
  stream: MediaStream;
}

type Reports = ReadonlyMap<string, StatsReport>;

/**
 * Sorts a connection's reports by the stream that they concern. `path` is the selected pair with its two candidates.
 * Of two sections that claim the same report, the earlier one in the list gets it.
 */
export function sortReports(reports: Reports, sections: UsedSection[]) {
  const getMediaStreamForStats = streamFinder(reports, sections);
  const byStream = new Map<MediaStream, StatsReport[]>();
  let pair: StatsReport | undefined;

  for (const report of reports.values()) {
    if (report.type === 'candidate-pair' && report.selected) pair = report;
    // The pair in use is known by a flag of its own or by the id that the transport names. An id
    // without a report leaves the pair found so far in place.
    if (report.type === 'transport') pair = reports.get(report.selectedCandidatePairId ?? '') ?? pair;
    if (!STREAM_REPORT_TYPES.has(report.type)) continue;

    // Without a kind, a frame width such as 640 means video, and none or zero means audio. This
    // writes into the report itself.
    if (report.type === 'track') report.kind ??= report.frameWidth ? 'video' : 'audio';
    const stream = getMediaStreamForStats(report);
    if (stream) byStream.set(stream, [...(byStream.get(stream) ?? []), report]);
  }

  const path = [pair, reports.get(pair?.localCandidateId ?? ''), reports.get(pair?.remoteCandidateId ?? '')];
  return {
    path: path.filter((report) => report !== undefined),
    reportsOf: (stream: MediaStream) => [...(byStream.get(stream) ?? []), ...(pair ? [pair] : [])],
  };
}

function streamFinder(reports: Reports, sections: UsedSection[]) {
  const byMid = new Map<string | undefined, MediaStream>();
  const byTrackId = new Map<string | undefined, MediaStream>();
  const bySsrc = new Map<number | undefined, MediaStream>();
  // Later entries overwrite earlier ones in a map, so going backwards lets the first section in
  // the list win.
  for (const { index, track, stream } of sections.toReversed()) {
    // Section indexes run one ahead of the mids: index 3 belongs to mid '2'.
    byMid.set(String(index - 1), stream);
    if (track) byTrackId.set(track.id, stream);
    for (const ssrc of track?.ssrcs ?? []) bySsrc.set(ssrc, stream);
  }

  return function find(report: StatsReport): MediaStream | undefined {
    const named = byMid.get(report.mid) ?? byTrackId.get(report.trackIdentifier);
    if (named) return named;
    const track = reports.get(report.trackId ?? '');
    // The copy has no `trackId`, or else the search would come back to this line for ever.
    if (track) return find({ ...report, trackId: undefined, trackIdentifier: track.trackIdentifier });
    const local = reports.get(report.localId ?? '');
    // The SSRC is the last resort, used only when the report leads to no track report and no local
    // one.
    return local ? find(local) : bySsrc.get(report.ssrc);
  };
}
