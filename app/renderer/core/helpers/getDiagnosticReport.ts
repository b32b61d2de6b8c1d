interface MediaBuffer {
  getTrack(): MediaStreamTrack | null | undefined;
}

interface MediaSupplier {
  session?: { conference?: { me?: { id: string } | null } | null } | null;
}

/** What is read of the stream that the conference engine attaches to a media element. */
interface ConferenceStream {
  label: string;
  audioSupplier?: MediaSupplier | null;
  videoSupplier?: MediaSupplier | null;
  audioBuffer?: MediaBuffer | null;
  videoBuffer?: MediaBuffer | null;
  audioStatistics?: unknown;
  videoStatistics?: unknown;
}

function describeTrack({ id, kind, enabled, muted, readyState, ssrcs }: MediaStreamTrack & { ssrcs?: number[] }) {
  return { id, kind, enabled, muted, readyState, ssrcs };
}

function describeConferenceStream({ audioBuffer, videoBuffer, audioStatistics, videoStatistics }: ConferenceStream) {
  return {
    audioBufferTrackId: audioBuffer?.getTrack()?.id ?? null,
    audioBuffer,
    videoBufferTrackId: videoBuffer?.getTrack()?.id ?? null,
    videoBuffer,
    audioStatistics,
    videoStatistics,
  };
}

/** The state of an audio or video element, for the report that a user saves about a bad call. */
export function getDiagnosticReport(element: unknown) {
  if (!(element instanceof HTMLMediaElement)) {
    console.error('Only HTMLAudioElement or HTMLVideoElement can be diagnosed');
    return null;
  }
  const { autoplay, paused, defaultMuted, muted, volume, ended, readyState, currentTime, buffered, srcObject } =
    element;
  const { mediaStream } = element as { mediaStream?: ConferenceStream | null };
  const supplier = mediaStream?.audioSupplier ?? mediaStream?.videoSupplier;

  return {
    timestamp: Date.now(),
    type: element.tagName,
    receiverId: supplier?.session?.conference?.me?.id ?? null,
    receivingMediaStreamId: mediaStream?.label ?? null,
    autoplay,
    paused,
    defaultMuted,
    muted,
    volume,
    ended,
    readyState,
    currentTime,
    buffered,
    srcObject:
      srcObject instanceof MediaStream ? { id: srcObject.id, tracks: srcObject.getTracks().map(describeTrack) } : null,
    mediaStream: mediaStream ? describeConferenceStream(mediaStream) : null,
  };
}
