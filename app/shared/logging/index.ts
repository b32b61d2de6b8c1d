export { Logger, refFromMappedStackLine } from './Logger';
export { MASK, maskSecrets } from './maskSecrets';
