import type { MessageModel } from '../../records/messages';
import { type SoundSource, soundSourceOf } from './soundSource';

/** The months of a list of clips, and each month's clips, in the order in which they are shown. */
interface ClipGroups {
  models: { get(name: 'messages'): { models: MessageModel[] } | undefined }[];
}

/** Read only when a clip ends, so its later pages and new clips count and cost nothing. */
let shownList: ClipGroups | undefined;
let earlierClips: MessageModel[] = [];
const deletedIds = new Set<unknown>();

/** The order of playing: after a clip comes the one that the chat's list of clips shows above it. */
export const AudioPlaylist = {
  get attachmentCollection(): MessageModel[] {
    const shown = shownList?.models.flatMap((group) => group.get('messages')?.models ?? []) ?? [];
    const clips = [...shown.reverse(), ...earlierClips].filter(({ id }) => !deletedIds.has(id));
    const seen = new Set<unknown>();
    return clips.filter(({ id }) => !seen.has(id) && seen.add(id));
  },

  appendAttachment(groups: ClipGroups): void {
    if (groups.models.length === 0 || groups === shownList) return;
    earlierClips = AudioPlaylist.attachmentCollection;
    shownList = groups;
  },

  handleDeleteAudioFromCollection(messageId: unknown): void {
    deletedIds.add(messageId);
  },

  playNext(messageId: unknown): SoundSource | null {
    const clips = AudioPlaylist.attachmentCollection;
    const place = clips.findIndex(({ id }) => id === messageId);
    const next = place < 0 ? undefined : clips[place + 1];
    return next ? soundSourceOf(next.attributes) : null;
  },

  destroy(): void {
    shownList = undefined;
    earlierClips = [];
    deletedIds.clear();
  },
};
