export { plainStorage } from './plainStorage';
export { StorageMiddleware } from './StorageMiddleware';
