/*
 * Turns the current audio and video figures of one participant into rows of translated text,
 * headed by a grade for the whole connection. Each medium that is sent adds its own group, and its
 * worst figure can lower the grade. The grade starts at good and never rises, so the heading row
 * is made last although it stands first. An empty list means that nothing is sent, which differs
 * from something sent but not measured yet.
 */
import type { AudioStatistics, Participant, VideoStatistics } from '../../call-engine';
import { NETWORK_QUALITY } from '../../core/consts';
import {
  bytesToSize,
  checkBitrate,
  checkDelay,
  checkLosses,
  checkRate,
  checkRtt,
  formatChatDate,
  now,
} from '../../core/helpers';
import { localizationManager } from '../../core/i18n';

const BITS_PER_BYTE = 8;

interface StatisticsRow {
  name: string;
  value: string;
  /** Begins a group. */
  isFirstItem?: boolean;
  /** On the row that sums up the others. */
  networkQuality?: number;
}

/** A unit is a text of the dictionary, or one that every language writes alike. */
type Figure = [field: string, titleKey: string, unit?: string];

/**
 * The order here is the order on screen. The bitrate has no unit because its unit depends on its
 * size.
 */
const AUDIO_FIGURES: Figure[] = [
  ['rtt', 'transfer-time-audio', 'unit-millisecond'],
  ['bitrate', 'bitrate-audio'],
  ['delay', 'delay-audio', 'unit-millisecond'],
  ['losses', 'losses-audio', '%'],
  ['level', 'level-audio', '%'],
  ['rate', 'rate-audio', 'unit-hertz'],
];

const VIDEO_FIGURES: Figure[] = [
  ['rtt', 'transfer-time-video', 'unit-millisecond'],
  ['bitrate', 'bitrate-video'],
  ['delay', 'delay-video', 'unit-millisecond'],
  ['losses', 'losses-video', '%'],
  ['rate', 'rate-video', 'unit-fps'],
];

/**
 * Bad has no entry: whatever is not found here gets the text for a bad connection.
 */
const QUALITY_TEXTS = new Map<number, string>([
  [NETWORK_QUALITY.GOOD, 'network-quality-good'],
  [NETWORK_QUALITY.AVERAGE, 'network-quality-average'],
]);

const text = (key: string) => localizationManager.get(key);

function formatBitrate(bitsPerSecond: number): string {
  const size = bytesToSize(bitsPerSecond / BITS_PER_BYTE);
  // A size that comes back empty gives a dash, as the bitrate of 0 does in the tests.
  return size ? `${size}/${text('unit-second')}` : '-';
}

function rowsOf(statistics: AudioStatistics | VideoStatistics, figures: Figure[]): StatisticsRow[] {
  return figures.map(([field, titleKey, unit]) => {
    // Read by name, so the compiler does not compare the tables with the statistics. A misspelt
    // field would show up as undefined beside its unit.
    const value: number = Reflect.get(statistics, field);
    // A name that begins with unit- is looked up in the dictionary; a sign such as % is used as it
    // is.
    const unitText = unit?.startsWith('unit-') ? text(unit) : unit;
    return { name: text(titleKey), value: unitText ? `${value} ${unitText}` : formatBitrate(value) };
  });
}

function gradeOf({ bitrate, rate, rtt, delay, losses }: AudioStatistics | VideoStatistics, height?: number): number {
  // A lower number is a worse grade, so one bad figure is enough to make the whole medium bad. The
  // height is passed for a picture only and bears on the bitrate alone.
  return Math.min(
    checkBitrate(bitrate, height),
    checkRate(rate),
    checkRtt(rtt),
    checkDelay(delay),
    checkLosses(losses),
  );
}

/** A sample of zeros only says that nothing has been measured yet. */
function isMeasured(statistics: AudioStatistics | VideoStatistics | undefined): boolean {
  // The timestamp is left out, or every sample would count as measured. A timestamp of 5 with rtt
  // 0 and bitrate 0 gives false, and so do missing statistics.
  return Object.entries(statistics ?? {}).some(([field, value]) => field !== 'timestamp' && value > 0);
}

/** The connection with somebody as it is at this moment. Nothing when they send neither sound nor picture. */
export function statisticsRows(participant: Participant | undefined): StatisticsRow[] {
  // A missing participant ends here too, so the code below can use it without a check.
  if (!participant?.isStreamingAudio() && !participant?.isStreamingVideo()) return [];
  const rows: StatisticsRow[] = [
    { name: text('user-statistics-time'), value: formatChatDate(now()), isFirstItem: true },
  ];
  let networkQuality: number = NETWORK_QUALITY.GOOD;

  // Asked for only while sound is sent, so that figures left from an earlier stream are not shown.
  const audio = participant.isStreamingAudio() ? participant.getMediaStream()?.getAudioStatistics() : undefined;
  if (audio && isMeasured(audio)) {
    const [first, ...others] = rowsOf(audio, AUDIO_FIGURES);
    // The first figure opens the group of the sound. The spread makes a copy with the mark and
    // leaves the other rows as they are.
    rows.push({ ...(first as StatisticsRow), isFirstItem: true }, ...others);
    networkQuality = Math.min(networkQuality, gradeOf(audio));
  }

  const video = participant.isStreamingVideo() ? participant.getMediaStream()?.getVideoStatistics() : undefined;
  if (video) {
    const { width, height } = video;
    // A width or height that is 0 or missing gives a dash instead of half a size.
    const size = width && height ? `${width} x ${height} ${text('unit-pixel')}` : '-';
    rows.push({ name: text('video-size'), value: size, isFirstItem: true });
    // The size row above is shown even before anything is measured; the figures and their effect
    // on the grade wait. It has also opened the group, so the figures need no mark.
    if (isMeasured(video)) {
      rows.push(...rowsOf(video, VIDEO_FIGURES));
      networkQuality = Math.min(networkQuality, gradeOf(video, height));
    }
  }

  const value = text(QUALITY_TEXTS.get(networkQuality) ?? 'network-quality-bad');
  // The number goes along with the text, so that the view can choose a style without reading a
  // translated word.
  return [{ name: text('network-quality'), value, isFirstItem: true, networkQuality }, ...rows];
}
