/** Notes every track that is captured from now on, until `stop`. */
export function noteCaptures() {
  const tracks: MediaStreamTrack[] = [];
  const { mediaDevices } = navigator;
  const capture = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    const stream = await capture(wanted);
    tracks.push(...stream.getTracks());
    return stream;
  };
  return {
    /** Unnoted. */
    capture,
    live: () => tracks.filter(({ readyState }) => readyState === 'live'),
    stop: () => void Reflect.deleteProperty(mediaDevices, 'getUserMedia'),
  };
}
