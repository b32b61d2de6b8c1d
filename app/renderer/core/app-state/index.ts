export { type AppStateManager, appStateManager } from './appStateManager';
export type * from './records';
export type { VeskoInfo } from './veskoConfig';
