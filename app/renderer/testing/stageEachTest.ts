import { afterEach, beforeEach } from 'vitest';
import { openStage, type Stage, type StageOptions } from './openStage';

/** Gives every test of the file, or of the `describe`, a fresh stage. The returned object is always the current one. */
export function stageEachTest(options: StageOptions = {}): Stage {
  const stage = {} as Stage;
  beforeEach(async () => {
    Object.assign(stage, await openStage(options));
  });
  afterEach(() => stage.close());
  return stage;
}
