export { copyLinkToNerloDocument } from './copyLinkToNerloDocument';
export { isSuiteUser } from './isSuiteUser';
export { openDocumentInOmbra } from './openDocumentInOmbra';
export { openNerloDocument } from './openNerloDocument';
export { superAppStore } from './superAppStore';
