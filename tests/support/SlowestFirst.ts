import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** It builds the application anew, and waits for the half-minute that a start leaves before it looks for updates. */
const BUILDER = /\/commands\.display\.test\.ts$/;

/**
 * A run ends with its slowest file, which should therefore begin first. Before the runner has seen a file's duration it
 * goes by size, and that is right for all but this one.
 */
export class SlowestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isBuilder = ({ moduleId }: TestSpecification) => BUILDER.test(moduleId);
    return [...sorted.filter(isBuilder), ...sorted.filter((file) => !isBuilder(file))];
  }
}
