export { Logger } from './Logger';
export { MASK, maskSecrets } from './maskSecrets';
