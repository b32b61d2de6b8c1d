import * as z from 'zod/mini';
import { Theme } from '../../../shared/records';
import { asRecord } from '../../connection/session';
import {
  BackgroundCoverType,
  BackgroundType,
  CAMERA_BACKGROUNDS,
  CHAT_BACKGROUNDS,
  EffectType,
  MIN_TRANSPARENCY,
} from './enumerations';

/** A value that is no good counts as absent, so it takes its default and costs no other. */
function orAbsent<Schema extends z.core.$ZodType>(schema: Schema) {
  return z.catch(z.optional(schema), undefined);
}

const ChromaKey = z.literal(EffectType.ChromaKey);

const StoredMedia = z.object({
  audioInputId: orAbsent(z.string()),
  audioOutputId: orAbsent(z.string()),
  videoInputId: orAbsent(z.string()),
  RNNoiseSuppression: orAbsent(z.boolean()),
  effect: orAbsent(
    z.union([
      z.object({ type: z.literal([EffectType.Noop, EffectType.Bokeh]) }),
      z.object({ type: ChromaKey, background: z.enum(CAMERA_BACKGROUNDS), uploaded: z.literal(false) }),
      z.object({ type: ChromaKey, background: z.string(), uploaded: z.literal(true) }),
    ]),
  ),
});

const StoredGui = z.object({
  theme: orAbsent(z.looseObject({ value: z.enum(Theme) })),
  backgroundCover: orAbsent(z.looseObject({ value: z.enum(BackgroundCoverType) })),
  transparency: orAbsent(z.object({ value: z.number().check(z.gte(MIN_TRANSPARENCY), z.lte(1)) })),
  themeBackground: orAbsent(
    z.union([
      z.object({ type: z.literal(BackgroundType.Default), background: z.enum(CHAT_BACKGROUNDS) }),
      z.object({ type: z.literal(BackgroundType.Loaded), background: z.string() }),
    ]),
  ),
});

export function readStoredSettings(stored: unknown) {
  const { media, gui } = asRecord(stored);
  return { media: StoredMedia.parse(asRecord(media)), gui: StoredGui.parse(asRecord(gui)) };
}
