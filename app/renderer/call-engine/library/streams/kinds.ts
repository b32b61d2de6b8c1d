export type StreamKind = 'audio' | 'video';

export const STREAM_KINDS = ['audio', 'video'] as const;
