/*
 * Derives from a message record what the player needs to load a clip, name it and recognise it.
 */
import { type MessageRecord, soundPath } from '../../records/messages';

export interface SoundSource {
  messageId: string | undefined;
  soundId: string | undefined;
  soundPath: string;
  /** Shown only: it is no part of the clip's identity. */
  soundName: string | undefined;
}

export function soundSourceOf({ _id, file }: MessageRecord): SoundSource {
  const { id, name = '', originalName } = file?.file ?? {};
  return { messageId: _id, soundId: id, soundPath: soundPath(name), soundName: originalName };
}

/**
 * All three must agree, so a message whose file has changed counts as another clip.
 */
export function isSameClip(one: SoundSource, other: SoundSource): boolean {
  return one.messageId === other.messageId && one.soundId === other.soundId && one.soundPath === other.soundPath;
}
