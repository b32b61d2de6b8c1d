import { isEmpty, omit } from 'underscore';
import type { Draft } from '../../records/chats';
import type { MessageEntity } from '../../records/messages';
import { joinMarkup, readMarkup, toMarkup, type WrittenText } from '../editor/WrittenText';
import { textOf } from './decideDraft';

export const markupOf = (draft: Draft | null) => toMarkup(textOf(draft), draft?.entities);

/** A mention's name stands in the text already. */
function withoutName({ userName, ...entity }: MessageEntity): object {
  return Object.fromEntries(Object.entries(entity).filter(([, value]) => value !== undefined));
}

/** The text of a draft, as the server stores it. */
export function draftText({ message, entities }: WrittenText): Draft {
  return { message, ...(entities.length > 0 && { entities: entities.map(withoutName) }) };
}

/** Both texts, one below the other. What the lower one answers or forwards goes before. */
export function joinDrafts(above: Draft | null, below: Draft | null, roomID: string): Draft {
  const { entities: _above, ...other } = above ?? {};
  const { entities: _below, ...fields } = below ?? {};
  // As read from the field, it names the messages also when there are none.
  const own = omit(fields, (value) => isEmpty(value));
  return { ...other, ...own, ...draftText(readMarkup(joinMarkup(markupOf(above), markupOf(below)), roomID)) };
}

/** What stands above this text: null when it stands alone, and nothing when the draft does not end with it. */
export function draftAbove(draft: Draft | null, text: string): Draft | null | undefined {
  const whole = textOf(draft).trimEnd();
  if (whole.trim() === text) return null;
  if (!whole.endsWith(`\n${text}`)) return undefined;
  const message = whole.slice(0, -text.length - 1);
  const { entities: all, ...others } = draft ?? {};
  const entities = Array.isArray(all) ? all.filter(({ offset }) => offset < message.length) : [];
  return { ...others, message, ...(entities.length > 0 && { entities }) };
}
