import type Backbone from 'backbone';
import {
  BLOCK_TYPES,
  type HistoryRow,
  MessageBlockModel,
  MessageDayModel,
  MessageModel,
  type MessagesCollection,
  ServiceMessageModel,
} from '../../records/messages';

/** A day, a block or a message. */
export type Piece = Backbone.Model;

/** The way to a row: its day, its block and, in a sender's block, the message. */
export type Place = readonly Piece[];

/** Pages come from both sides, so the history itself holds its days in no order. */
export function daysOf(history: MessagesCollection): Piece[] {
  return history.models.toSorted(
    (one, other) => Number(one.attributes.timestamp) - Number(other.attributes.timestamp),
  ) as Piece[];
}

/** Nothing for a row: a message, a service message or the divider. */
export function piecesOf(piece: Piece): Piece[] | undefined {
  if (piece instanceof MessageDayModel) return piece.messageBlocks.models;
  if (piece instanceof MessageBlockModel) return piece.messages.models;
}

export function isHistoryRow(piece: unknown): piece is HistoryRow {
  return piece instanceof MessageModel || piece instanceof ServiceMessageModel;
}

export function isDivider(piece: Piece): boolean {
  return piece.get('type') === BLOCK_TYPES.INTERNAL;
}

/** The topmost row that passes the test. */
export function findPlace(history: MessagesCollection, test: (row: Piece) => boolean): Place | undefined {
  function search(pieces: Piece[]): Place | undefined {
    for (const piece of pieces) {
      const inner = piecesOf(piece);
      const rest = inner ? search(inner) : test(piece) && [];
      if (rest) return [piece, ...rest];
    }
  }
  return search(daysOf(history));
}

export function allRows(history: MessagesCollection): HistoryRow[] {
  const flatten = (piece: Piece): Piece[] => piecesOf(piece)?.flatMap(flatten) ?? [piece];
  return daysOf(history).flatMap(flatten).filter(isHistoryRow);
}
