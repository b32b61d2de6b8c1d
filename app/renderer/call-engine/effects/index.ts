export { AbstractEffect, contextOf, type DrawingLayer, type EffectContext } from './AbstractEffect';
export { EffectFactory } from './EffectFactory';
