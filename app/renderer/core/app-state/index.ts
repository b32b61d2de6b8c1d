export { AppStateModel } from './AppStateModel';
export { type AppStateManager, appStateManager } from './appStateManager';
export type * from './records';
export type { VeskoConfig, VeskoInfo } from './veskoConfig';
