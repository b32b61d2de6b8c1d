/*
 * Answers map requests with pictures and addresses worked out from the request alone, plus one
 * fixed point wrapped in a script. Text from the path or query is first checked and turned into
 * numbers, then the town module draws or names the spot. No state is kept between requests.
 */
import { z } from 'zod';
import { type Area, bare, checked, drawing, open, WholeNumber } from '../core';
import { addressOf, drawPlace, drawTile } from './town';

/**
 * Up to 100 full turns either way pass, because the town repeats and inPeriod folds whatever comes
 * out.
 */
const Degrees = z.coerce.number<string>().min(-36_000).max(36_000);
const DegreesText = z.string().max(30).pipe(Degrees);
const Tile = z.object({ z: WholeNumber.pipe(z.number().max(22)), x: WholeNumber, y: WholeNumber });

const TOWN_SQUARE = { latitude: 52.37, longitude: 9.73 };

/** Stands in for three outside services, so it knows no user and takes no token. */
export const maps = {
  routes: [
    open('GET /maps/styles/v1/:owner/:style/tiles/:z/:x/:y', ({ params }) => {
      const tile = checked(Tile, params);
      return drawing(drawTile(tile.z, tile.x, tile.y));
    }),

    open('GET /maps/styles/v1/:owner/:style/static/:pin/:centre/:size', ({ params }) => {
      // Longitude comes first: "9.73,52.37" gives lng 9.73 and lat 52.37. Without a comma lat is
      // undefined, which DegreesText refuses.
      const [lng, lat] = params.centre.split(',');
      return drawing(drawPlace({ lat: checked(DegreesText, lat), lng: checked(DegreesText, lng) }));
    }),

    open('GET /maps/reverse', { query: z.object({ lat: DegreesText, lon: DegreesText }) }, ({ query }) =>
      bare({ address: addressOf({ lat: query.lat, lng: query.lon }) }),
    ),

    open('GET /maps/jsonp', () => ({
      status: 200,
      contentType: 'text/javascript',
      body: `callback(${JSON.stringify(TOWN_SQUARE)})`,
    })),
  ],
} satisfies Area;
