import * as z from 'zod/mini';
import { Theme } from '../../../shared/records';
import { asRecord } from '../../connection/session';
import type { ThemeBackground } from './ChatPicture';
import {
  BackgroundCoverType,
  BackgroundType,
  CAMERA_BACKGROUNDS,
  CHAT_BACKGROUNDS,
  EffectType,
  MIN_TRANSPARENCY,
} from './enumerations';

export interface EffectRecord {
  type: EffectType;
  /** A shipped picture's path, or with `uploaded` a picture's id. */
  background?: string;
  uploaded?: boolean;
}

/** A value that is no good counts as absent, so it takes its default and costs no other. */
function orAbsent<Value>(schema: z.core.$ZodType<Value>): z.ZodMiniType<Value | undefined> {
  return z.catch(z.optional(schema), undefined);
}

const ChromaKey = z.literal(EffectType.ChromaKey);

/** A device that is not named is the system's default. */
const StoredMedia = z.object({
  audioInputId: orAbsent<string | null>(z.string()),
  audioOutputId: orAbsent<string | null>(z.string()),
  videoInputId: orAbsent<string | null>(z.string()),
  RNNoiseSuppression: orAbsent(z.boolean()),
  effect: orAbsent<EffectRecord>(
    z.union([
      z.object({ type: z.literal([EffectType.Noop, EffectType.Bokeh]) }),
      z.object({ type: ChromaKey, background: z.enum(CAMERA_BACKGROUNDS), uploaded: z.literal(false) }),
      z.object({ type: ChromaKey, background: z.string(), uploaded: z.literal(true) }),
    ]),
  ),
});

const StoredGui = z.object({
  theme: orAbsent<{ value: Theme }>(z.looseObject({ value: z.enum(Theme) })),
  backgroundCover: orAbsent<{ value: BackgroundCoverType; viewValue?: string }>(
    z.looseObject({ value: z.enum(BackgroundCoverType) }),
  ),
  /** The picture's opacity: 1 is opaque. */
  transparency: orAbsent(z.object({ value: z.number().check(z.gte(MIN_TRANSPARENCY), z.lte(1)) })),
  themeBackground: orAbsent<ThemeBackground>(
    z.union([
      z.object({ type: z.literal(BackgroundType.Default), background: z.enum(CHAT_BACKGROUNDS) }),
      z.object({ type: z.literal(BackgroundType.Loaded), background: z.string() }),
    ]),
  ),
});

/** What is stored is what there is: a setting begins with its line above, or no record would have it. */
export type MediaAttributes = Partial<z.infer<typeof StoredMedia>>;
export type GuiAttributes = Partial<z.infer<typeof StoredGui>>;

export function readStoredSettings(stored: unknown) {
  const { media, gui } = asRecord(stored);
  return { media: StoredMedia.parse(asRecord(media)), gui: StoredGui.parse(asRecord(gui)) };
}
