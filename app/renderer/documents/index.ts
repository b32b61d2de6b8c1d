export { copyLinkToNerloDocument } from './actions/copyLinkToNerloDocument';
export { collaborationMenuItem, convertMenuItem, managementMenuItem } from './actions/menuItems';
export { convertToDocument, createDocument, uploadDocumentFromDevice } from './actions/obtainDocument';
export { openDocumentInOmbra } from './actions/openDocumentInOmbra';
export { openNerloDocument } from './actions/openNerloDocument';
export { uploadDocumentFromOmbra } from './actions/uploadDocumentFromOmbra';
export {
  canOpenDocument,
  documentMenuRules,
  hasDocumentStorage,
  hasSuiteDocuments,
  isSuiteUser,
  readLinkOf,
} from './conditions';
export { NerloFileTypeIcon } from './NerloFileTypeIcon';
export { SuperAppTab } from './strip/SuperAppTab';
export { stripRoom } from './strip/stripRoom';
export { superAppStore } from './strip/superAppStore';
