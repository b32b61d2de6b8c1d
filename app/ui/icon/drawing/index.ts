export * from './contour';
export * from './markup';
export * from './paints';
export * from './pen';
export * from './placed';
export * from './shapes';
