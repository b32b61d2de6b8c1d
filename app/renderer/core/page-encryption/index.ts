export { ENCRYPTION_METADATA_KEY, StorageMiddleware } from './StorageMiddleware';
