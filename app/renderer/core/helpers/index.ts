export * from './members';
/** Every helper on one object. It holds no code of its own: a new helper goes into the module of its subject. */
export * as appHelpers from './members';
