import { type Area, drawing, found, idOf, ok, open, signedIn } from '../core';
import { drawSticker, MOOD_NAMES, PACK_NAMES, RECENT_ICON } from './drawings';

const packs = PACK_NAMES.map((name) => ({
  _id: idOf(`stickers ${name}`),
  name,
  mainTitlePic: `/stickers/${name}/glad/small`,
  list: MOOD_NAMES.map((mood) => ({ fullPic: `/stickers/${name}/${mood}` })),
}));

/** The pictures ask for no token: elements load them. */
export const stickers = {
  routes: [
    signedIn('GET /api/v2/stickers', () => ok({ stickers: packs })),
    open('GET /stickers/:pack/:mood', ({ params }) => drawing(found(drawSticker(params.pack, params.mood), 'Sticker'))),
    open('GET /stickers/:pack/:mood/small', ({ params }) =>
      drawing(found(drawSticker(params.pack, params.mood, true), 'Sticker')),
    ),
    open('GET /assets/images/recent-sticker.svg', () => drawing(RECENT_ICON)),
  ],
} satisfies Area;
