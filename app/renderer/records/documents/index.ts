export { DocumentService } from './DocumentService';
export * from './schemas';
