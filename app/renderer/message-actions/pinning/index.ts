export * from './modalStores';
export * from './openers';
