import { omit, pick } from 'underscore';
import { loggable } from '../../connection/logging';
import { asRecord } from '../../connection/session';
import { currentOwner } from '../../connection/socket';
import { LocalStorageKeptTexts } from '../../core/consts';
import { log } from '../../core/logging';
import { OwnedRecord } from '../../core/storage';
import type { Draft } from '../../records/chats';
import type { MessageAttributes } from '../../records/messages';
import { gistOf } from './decideDraft';

/** What a crash can cost: a quit and a reload have the page store the text before. */
export const KEEP_DELAY_MS = 400;

/** As read from storage: all but the text is unchecked. */
interface KeptText extends Draft {
  message: string;
  entities?: unknown;
  /** The draft's text on the server, of which this one was to take the place. Only given when that may take long. */
  draftBefore?: string;
  /** All that the server may have held as the chat's draft. Anything else there is from another device. */
  gists?: string[];
}

interface KeptEdit extends KeptText {
  /** The message as it was when its edit began. */
  record: MessageAttributes;
}

type Kind = 'texts' | 'edits' | 'hidden';

const stored = new OwnedRecord<Record<string, unknown>>(LocalStorageKeptTexts);

function readAll(): Record<string, unknown> {
  const owner = currentOwner();
  return (owner && stored.read(owner)) || {};
}

function write(kind: Kind, texts: Record<string, unknown>): void {
  const owner = currentOwner();
  if (!owner) return;
  const all = { ...readAll(), [kind]: texts };
  const isEmpty = [all.texts, all.edits, all.hidden].every((each) => Object.keys(asRecord(each)).length === 0);
  try {
    if (isEmpty) stored.remove(owner);
    else stored.write(owner, all);
  } catch (error) {
    log.error('The typed text is not kept in page storage:', loggable(error));
  }
}

/** By room, for one user on one server. They outlast the session, too. */
class KeptTexts<Text extends KeptText> {
  constructor(private readonly kind: Kind) {}

  get(roomID: string): Text | undefined {
    const text = asRecord(this.read()[roomID]);
    return typeof text.message === 'string' ? (text as unknown as Text) : undefined;
  }

  rooms(): string[] {
    return Object.keys(this.read());
  }

  set(roomID: string, text: Text): void {
    write(this.kind, { ...this.read(), [roomID]: text });
  }

  drop(roomID: string): void {
    const { [roomID]: kept, ...others } = this.read();
    if (kept) write(this.kind, others);
  }

  private read(): Record<string, unknown> {
    return asRecord(readAll()[this.kind]);
  }
}

/** Texts that the server has not handed back as drafts yet. */
export const keptTexts = new KeptTexts<KeptText>('texts');

const isKeptEdit = (kept: unknown): kept is KeptEdit =>
  typeof asRecord(kept).message === 'string' && Boolean(asRecord(asRecord(kept).record)._id);

/** Words written for edits, which the server has not taken yet. Several messages of a room may have some. */
export const keptEdits = {
  of(roomID: string): KeptEdit[] {
    return [asRecord(readAll().edits)[roomID]].flat().filter(isKeptEdit);
  },

  get(roomID: string, messageID: string): KeptEdit | undefined {
    return this.of(roomID).find(({ record }) => record._id === messageID);
  },

  set(roomID: string, edit: KeptEdit): void {
    const others = this.of(roomID).filter(({ record }) => record._id !== edit.record._id);
    write('edits', { ...asRecord(readAll().edits), [roomID]: [edit, ...others] });
  },

  /** All of the room's, unless a message is named. */
  drop(roomID: string, messageID?: string): void {
    const kept = this.of(roomID);
    const left = kept.filter(({ record }) => messageID && record._id !== messageID);
    if (left.length === kept.length) return;
    const { [roomID]: _before, ...others } = asRecord(readAll().edits);
    write('edits', left.length > 0 ? { ...others, [roomID]: left } : others);
  },
};

/** What a forward that waits as a draft hides. The server's draft cannot tell, and the author would be named. */
export const hiddenSenders = new KeptTexts<KeptText>('hidden');

/** What it answers or forwards is kept by id. The messages themselves are in the draft that the server has told of. */
export function keptDraft(kept: KeptText, told: Draft | null): Draft | null {
  const draft = omit(kept, 'draftBefore', 'gists');
  if (gistOf(draft) === gistOf(null)) return null;
  const hasSameMessages = gistOf({ ...told, message: '' }) === gistOf({ ...draft, message: '' });
  return { ...(hasSameMessages && pick(told, 'repliedMessage', 'forwardMessage')), ...draft };
}
