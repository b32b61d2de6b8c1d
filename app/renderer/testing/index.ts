export { openStage, type Stage, type StageOptions } from './openStage';
export { stageEachTest } from './stageEachTest';
