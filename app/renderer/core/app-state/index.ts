export { type AppStateManager, appStateManager } from './appStateManager';
export type * from './records';
export { serverTime } from './serverTime';
export type { VeskoInfo } from './veskoConfig';
