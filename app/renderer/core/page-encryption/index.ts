export { StorageMiddleware } from './StorageMiddleware';
