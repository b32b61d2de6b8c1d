/*
 * Checks how distorted seconds are joined into spells, and how statistics find their streams. The
 * first test steps a faked clock through twenty seconds; the second sends made-up reports through
 * `sortReports`, with a different clue in each.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { StatsReport } from '../streams/counters';
import { MediaStream } from '../streams/MediaStream';
import { DistortionRegistry } from './DistortionRegistry';
import { sortReports } from './sortReports';

// Also runs after a failed test, so the faked date can't leak into the next one.
afterEach(() => void vi.useRealTimers());

test('bad seconds in a row are reported as one spell when it is over, and those of a new stream not at all', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  const registry = new DistortionRegistry();
  const sent: string[] = [];
  registry.register('ben#primary#audio');
  for (let second = 1; second <= 20; second++) {
    vi.setSystemTime(second * 1000);
    // Seconds 1 to 3 follow the registration too closely to count. Seconds 6 to 10 form a spell
    // that starts at 5000 and lasts 5, and second 14 one that starts at 13000 and lasts 1. Each is
    // sent two seconds after its last bad one, at 12 and 16.
    if ([1, 2, 3, 6, 7, 8, 9, 10, 14].includes(second)) registry.registerDistortion('ben#primary#audio');
    // This label was never registered, so nothing of it may be sent.
    registry.registerDistortion('unknown#video');
    registry.report((text) => sent.push(`${text} at ${second}`));
  }
  expect(sent).toEqual(['1:ben#primary#audio:5000:5 at 12', '1:ben#primary#audio:13000:1 at 16']);
});

test('a report finds its stream by whatever the engine tells of it', () => {
  const [mine, his] = [new MediaStream('local', null, null), new MediaStream('ben#primary', null, null)];
  const reports: StatsReport[] = [
    { id: 'by mid', type: 'outbound-rtp', mid: '2' },
    { id: 'by track', type: 'media-source', trackIdentifier: 'camera' },
    { id: 'by local report', type: 'remote-inbound-rtp', localId: 'by mid' },
    { id: 'track', type: 'track', trackIdentifier: 'received', frameWidth: 640 },
    { id: 'by track report', type: 'inbound-rtp', mid: '9', trackId: 'track' },
    { id: 'by number', type: 'inbound-rtp', ssrc: 7 },
    { id: 'of nobody', type: 'inbound-rtp', ssrc: 8 },
    { id: 'transport', type: 'transport', selectedCandidatePairId: 'pair' },
    { id: 'pair', type: 'candidate-pair', localCandidateId: 'here', remoteCandidateId: 'there' },
    { id: 'here', type: 'local-candidate' },
    { id: 'there', type: 'remote-candidate' },
  ];
  // Index 3 stands for mid '2' and index 6 for mid '5'. The report with mid '9' thus fits no
  // section and has to be found through its `trackId`, while SSRC 8 must end up in neither list.
  const { path, reportsOf } = sortReports(new Map(reports.map((report) => [report.id ?? '', report])), [
    { index: 3, track: { id: 'camera' } as MediaStreamTrack, stream: mine },
    { index: 6, track: { id: 'received', ssrcs: [7] } as MediaStreamTrack, stream: his },
  ]);
  expect([path, reportsOf(mine), reportsOf(his)].map((list) => list.map(({ id }) => id))).toEqual([
    ['pair', 'here', 'there'],
    ['by mid', 'by track', 'by local report', 'pair'],
    ['track', 'by track report', 'by number', 'pair'],
  ]);
  // The `track` report came without a kind; its frame width of 640 made it video.
  expect(reportsOf(his)[0]?.kind).toBe('video');
});
