import { z } from 'zod';
import { type Avatar, avatarNamed, drawing, invalid, open, randomId, type ServerState } from '../core';
import { refuseTrap } from '../files/refuseTraps';
import { drawInitials, drawPicture } from './pictures';

interface Picture {
  mimeType: string;
  base64: string;
}

export const avatarTables =
  'CREATE TABLE avatars (name TEXT PRIMARY KEY, mimeType TEXT NOT NULL, base64 TEXT NOT NULL);';

const InitialsSchema = z.object({
  hexcolor: z
    .string()
    .regex(/^0x[\da-f]{6}$/i)
    .default('0x8c9bb0'),
  initials: z
    .string()
    .transform((given) => given.replace(/[^\p{L}\p{N}]/gu, '').slice(0, 3))
    .default(''),
});

/** For whoever has no picture at all, under whatever kind the client asks. */
const initialsRoute = open(
  'GET /api/v2/avatar/user/attach/avatar/default',
  { query: InitialsSchema },
  ({ query: { hexcolor, initials } }) => drawing(drawInitials(hexcolor.slice(2), initials)),
);

const pictureRoute = open('GET /api/v2/avatar/:kind/:name', ({ state, params: { kind, name } }) => {
  const picture = state.store.one<Picture>('SELECT * FROM avatars WHERE name = ?', name);
  return picture
    ? drawing(Buffer.from(picture.base64, 'base64'), picture.mimeType)
    : drawing(drawPicture(name, kind === 'user' ? 'user' : 'room'));
});

export const avatarRoutes = [initialsRoute, pictureRoute];

/** An empty file, or a text in its place, means no picture. Kinds that can hold scripts are refused. */
export async function readPicture(field: unknown): Promise<Picture | undefined> {
  if (!(field instanceof File) || field.size === 0) return undefined;
  if (!/^image\/(png|jpeg|gif|webp|bmp)$/.test(field.type)) throw invalid('Not a picture');
  const content = Buffer.from(await field.arrayBuffer());
  refuseTrap(content);
  return { mimeType: field.type, base64: content.toString('base64') };
}

/** Under a new name each time, so that no client keeps showing the old one. */
export function storeAvatar(state: ServerState, picture: Picture | undefined): Avatar {
  if (!picture) return avatarNamed('default');
  const name = randomId();
  state.store.run('INSERT INTO avatars VALUES (?, ?, ?)', name, picture.mimeType, picture.base64);
  return avatarNamed(name);
}
