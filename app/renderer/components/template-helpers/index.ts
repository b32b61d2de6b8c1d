export { templateHelpers } from './templateHelpers';
export { formatChatMessage } from './textHelpers';
