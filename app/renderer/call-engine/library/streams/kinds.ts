export type MediaKind = 'audio' | 'video';

export const MEDIA_KINDS = ['audio', 'video'] as const;
