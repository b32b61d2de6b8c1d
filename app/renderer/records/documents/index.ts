export { DocumentService } from './DocumentService';
