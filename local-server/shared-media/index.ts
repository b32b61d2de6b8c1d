import type { Area } from '../core';
import { sharedMediaRoutes } from './sharedMediaRoutes';

/** A chat's pictures, videos, clips, files, documents and links: views of its messages, with no table of their own. */
export const sharedMedia = { routes: sharedMediaRoutes } satisfies Area;
