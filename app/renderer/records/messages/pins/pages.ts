/*
 * Turns the server's answers about pinned messages into pages of the app's own entries, and cuts
 * flat lists back into such pages. Each transform of an answer hands readAnswer two readers, one
 * for entries of the declared type and one that copes with unchecked entries. readPage lifts a
 * reader of one entry to a reader of a whole page.
 */
import _ from 'underscore';
import { asRecord } from '../../../connection/session';
import type { LocalMessage } from '../local/LocalMessage';
import { safeParseMessage, transformMessageToLocalTypes } from '../local/transforms';
import type { MessageRecord } from '../wire/MessageRecord';
import type { Page } from '../wire/paging';
import { type Answer, readAnswer } from '../wire/readAnswer';
import { type MessagePinnedShort, type PinnedEntry, safeTransform, transformMessagePinnedShortDto } from './shortEntry';

export const PINNED_MESSAGE_PAGE_SIZE = 20;
export const SHORT_PINNED_MESSAGE_PAGE_SIZE = 20;

/**
 * The reader may return one item or an array, and flatMap joins them, so an empty array drops the
 * entry. The totalCount is passed on unchanged: three entries with one dropped give two items and
 * still a total of 3.
 */
function readPage<Entry, Item>(read: (entry: Entry) => Item | Item[]) {
  return ({ list, totalCount, page, size }: Page<Entry>): Page<Item> => ({
    list: list.flatMap((entry) => read(entry)),
    totalCount,
    page,
    size,
  });
}

/** A broken entry keeps its place in the numbering if it has one: the bar can still lead to its message. */
function readUncheckedEntry(entry: unknown): MessagePinnedShort[] {
  try {
    return [safeTransform(entry)];
  } catch {
    // The entry can be anything here, null included, so it goes through asRecord before its fields
    // are taken.
    const { _id, serial, created } = asRecord(entry);
    if (typeof _id !== 'string' || typeof serial !== 'number') return [];
    // No type is passed on, so the line becomes 'unsupported-message'. An absent or unreadable
    // time turns into NaN and then into 0.
    return [transformMessagePinnedShortDto({ _id, serial, created: Number(created) || 0 })];
  }
}

export function transformShortPinnedMessageDto(answer: Answer<Page<PinnedEntry>>): Promise<Page<MessagePinnedShort>> {
  return readAnswer(answer, readPage(transformMessagePinnedShortDto), readPage(readUncheckedEntry));
}

export function transformFullPinnedMessagesDto(answer: Answer<Page<MessageRecord>>): Promise<Page<LocalMessage>> {
  return readAnswer(answer, readPage(transformMessageToLocalTypes), readPage(safeParseMessage));
}

export function transformSinglePinnedMessageDto(answer: Answer<PinnedEntry>): Promise<MessagePinnedShort> {
  return readAnswer(answer, transformMessagePinnedShortDto, safeTransform);
}

/**
 * Pages count from 1. The size is the nominal one even for a shorter last page, and an empty list
 * gives no pages.
 */
function cutIntoPages<Item>(items: Item[], totalCount: number, size: number): Page<Item>[] {
  return _.chunk(items, size).map((list, index) => ({ list, totalCount, page: index + 1, size }));
}

export function transformFlatFullPinnedMessagesToPages(messages: LocalMessage[], total: number): Page<LocalMessage>[] {
  return cutIntoPages(messages, total, PINNED_MESSAGE_PAGE_SIZE);
}

export function transformFlatMessagesToPages(entries: MessagePinnedShort[], total: number): Page<MessagePinnedShort>[] {
  return cutIntoPages(entries, total, SHORT_PINNED_MESSAGE_PAGE_SIZE);
}
