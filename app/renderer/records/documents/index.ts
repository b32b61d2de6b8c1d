export { type DocumentAddress, type DocumentReference, DocumentService } from './DocumentService';
export * from './schemas';
