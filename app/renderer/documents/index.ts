export { DocumentService } from './DocumentService';
export { isSuiteUser } from './isSuiteUser';
export { openDocumentInOmbra } from './openDocumentInOmbra';
export { superAppStore } from './superAppStore';
