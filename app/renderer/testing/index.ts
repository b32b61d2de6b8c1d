export { closeAlert } from './closeAlert';
export { hearDialogs } from './hearDialogs';
export type { StageOptions } from './openStage';
export { recordCalls } from './recordCalls';
export { stageEachTest } from './stageEachTest';
export { type ServerStage, stageWithServerEachTest } from './stageWithServerEachTest';
export { visibleLines } from './visibleLines';
export { watchListeners } from './watchListeners';
export { watchReload } from './watchReload';
