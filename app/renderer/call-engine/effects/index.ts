export type { AbstractEffect } from './AbstractEffect';
export { type DrawingLayer, layerOf } from './drawing';
export { EffectFactory } from './EffectFactory';
export { EffectFailure } from './EffectFailure';
