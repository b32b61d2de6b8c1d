export { isSuiteUser } from './isSuiteUser';
export { openDocumentInOmbra } from './openDocumentInOmbra';
export { superAppStore } from './superAppStore';
