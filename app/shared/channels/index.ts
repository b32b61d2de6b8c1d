export { Bridge, pageOfBridge } from './bridges';
export { checkMessageToHost, checkMessageToPage, isListed, raisesInPage } from './checkMessage';
export type { Mode } from './declare';
export { MAX_STORAGE_TEXT_LENGTH } from './messagesToHost';
export * from './names';
export * from './remoteControlNames';
export type { HostAnswer, HostArgs, HostChannel, PageArgs, PageChannel, SentArgs } from './types';
