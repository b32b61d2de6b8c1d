/*
 * Answers link previews for signed-in users from a fixed table of pages, and serves the drawings
 * that those previews point to. The picture's address is built on the origin of the request.
 */
import { z } from 'zod';
import { type Area, drawing, found, ok, open, signedIn } from '../core';
import { drawPreviewPicture, KNOWN_PAGES } from './pages';

/** It never fetches an address. */
export const linkPreviews = {
  routes: [
    signedIn('GET /api/v2/link-preview', { query: z.object({ previewUrl: z.string() }) }, ({ query, origin }) => {
      const { previewUrl: requestUrl } = query;
      // The query is cut off for the lookup only: `badges?stand=7` finds the page `badges`, while
      // the answer keeps the full address.
      const page = KNOWN_PAGES.get(requestUrl.replace(/\?.*/, ''));
      if (!page) return ok({ success: false, requestUrl });
      const { picture, ...tags } = page;
      const ogImage = [{ url: `${origin}/assets/previews/${picture}`, type: 'svg' }];
      return ok({ success: true, requestUrl, ogUrl: requestUrl, ogImage, ...tags });
    }),
    open('GET /assets/previews/:name', ({ params }) => drawing(found(drawPreviewPicture(params.name), 'Picture'))),
  ],
} satisfies Area;
