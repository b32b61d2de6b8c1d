import { z } from 'zod';

/** Media are only ever switched off for somebody else. */
const Off = z.object({ audio: z.literal(0).optional(), video: z.literal(0).optional() });

export const MediaOffSchema = z.object({ media: Off.optional(), secondaryMedia: Off.optional() });

export type MediaOff = z.infer<typeof MediaOffSchema>;
