import type { StreamKind } from '../streams/kinds';

const TELEPHONE_CODECS = /^audio\/(isac|g722|ilbc|pcmu|pcma|cn|telephone-event)$/i;

export function preferredAudioCodecs(codecs: RTCRtpCodec[]): RTCRtpCodec[] {
  const isRedundant = ({ mimeType }: RTCRtpCodec) => Number(mimeType.toLowerCase() === 'audio/red');
  return codecs
    .filter(({ mimeType }) => !TELEPHONE_CODECS.test(mimeType))
    .sort((a, b) => isRedundant(b) - isRedundant(a));
}

/** One profile per codec: every further one would lengthen each video section of every offer. */
export function preferredVideoCodecs(codecs: RTCRtpCodec[]): RTCRtpCodec[] {
  return codecs.filter(({ mimeType, sdpFmtpLine = '' }) => {
    const has = (parameter: string) => sdpFmtpLine.toLowerCase().includes(parameter);
    if (/^video\/vp9$/i.test(mimeType)) return has('profile-id=0');
    if (/^video\/h264$/i.test(mimeType)) return has('packetization-mode=1') && has('profile-level-id=42e01f');
    return !/^video\/av1x?$/i.test(mimeType);
  });
}

const offeredBy = (kind: StreamKind) => RTCRtpSender.getCapabilities?.(kind)?.codecs ?? [];

/** An empty list leaves the choice to the engine. */
export const codecPreferences: Record<StreamKind, RTCRtpCodec[]> = {
  audio: preferredAudioCodecs(offeredBy('audio')),
  video: preferredVideoCodecs(offeredBy('video')),
};
