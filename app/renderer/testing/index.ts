export { closeAlert } from './closeAlert';
export type { StageOptions } from './openStage';
export { recordCalls } from './recordCalls';
export { stageEachTest } from './stageEachTest';
export { type ServerStage, stageWithServerEachTest } from './stageWithServerEachTest';
export { visibleLines } from './visibleLines';
export { watchListeners } from './watchListeners';
export { watchReload } from './watchReload';
