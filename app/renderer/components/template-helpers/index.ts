export { templateHelpers } from './templateHelpers';
