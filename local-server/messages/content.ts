import { z } from 'zod';
import { ENTITY_LIMIT } from '../../app/shared/records';
import { DrawableText, Id, PlainName, Switch } from '../core';

export const MESSAGE_TYPE = { text: 1, file: 2, location: 3, contact: 4, sticker: 5, service: 6, document: 7 } as const;

export const SENDER_TYPE = { origin: 1, forward: 2, reply: 3, system: 4 } as const;

export const SERVICE_ACTION = {
  created: 1,
  left: 2,
  added: 3,
  madeAdmin: 4,
  renamed: 5,
  pictureChanged: 6,
  removed: 7,
  groupCall: 8,
  privateCall: 9,
  callTimeLimit: 10,
  joinedByLink: 11,
  adminRevoked: 12,
  callSizeLimit: 13,
  callStarted: 14,
  callEnded: 15,
  requestSubmitted: 17,
  requestCancelled: 18,
  requestAccepted: 19,
  requestRejected: 20,
  pinnedSeveral: 21,
  pinned: 22,
} as const;

/** Clients may send null where the record that they get back must have no field at all. */
function omittable<Value>(schema: z.ZodType<Value>) {
  return schema
    .nullish()
    .transform((value) => value ?? undefined)
    .optional();
}

/** Enciphered, a letter takes up to six characters: this is room for 100,000 of any script. */
export const Text = DrawableText.max(700_000);

const Entity = z.object({
  offset: z.int().min(0),
  length: z.int().min(0),
  type: z.int().min(1).max(12),
  userId: omittable(z.string().max(100)),
  userName: omittable(PlainName),
  url: omittable(z.string()),
  roomID: omittable(Id),
});

/** No composer makes two of a kind in one place. Whoever bypasses it could stop every reader's client by thousands of them. */
function areApart(entities: z.infer<typeof Entity>[]): boolean {
  const ends = new Map<number, number>();
  return entities
    .toSorted((one, other) => one.offset - other.offset)
    .every(({ type, offset, length }) => {
      const isApart = offset >= (ends.get(type) ?? 0);
      ends.set(type, offset + length);
      return isApart;
    });
}

export const Entities = z.array(Entity).max(ENTITY_LIMIT).refine(areApart, 'One format inside another of its kind');

const Frame = z.object({ width: z.number(), height: z.number() });

/** An address would be drawn as it stands, from wherever it leads to. */
const StoredName = z.string().refine((name) => !/^\w+:/.test(name), 'Not the name of a stored file');

const StoredFile = z.object({
  id: omittable(z.string()),
  name: StoredName,
  originalName: omittable(PlainName),
  mimeType: omittable(z.string()),
  size: omittable(z.number()),
  frame: omittable(Frame),
});

/** What a user writes. Texts come enciphered and are kept as they come. */
export const WrittenSchema = z.object({
  type: z.literal([1, 2, 3, 4, 5, 7]),
  silent: omittable(Switch),
  message: omittable(Text),
  entities: omittable(Entities),
  repliedMessageId: omittable(Id),
  file: omittable(
    z.object({
      file: StoredFile,
      thumb: omittable(StoredFile),
      metaData: omittable(z.looseObject({ videoPreviewUri: StoredName.nullish() })),
    }),
  ),
  location: omittable(z.object({ lat: z.number(), lng: z.number() })),
  nerloDocument: omittable(
    z.object({ id: z.number(), mimeType: z.string(), name: PlainName, links: z.array(z.looseObject({})) }),
  ),
});

export type Written = z.infer<typeof WrittenSchema>;

/** People stand in it by id: their names are looked up when it is sent. */
export interface ServiceMessage {
  actionType: number;
  text?: string;
  userFrom?: { _id: string; [more: string]: unknown };
  users?: { _id: string }[];
  pinnedIds?: string[];
  [more: string]: unknown;
}

export interface Content extends Omit<Written, 'type'> {
  type: number;
  lastUpdated?: number;
  forwardFromUserId?: string;
  /** Of a saved copy. */
  forwardRoomID?: string;
  forwardMessageId?: string;
  forwardFromCreatedAt?: number;
  serviceMessage?: ServiceMessage;
}
