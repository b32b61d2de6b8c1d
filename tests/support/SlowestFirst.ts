import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** They build the application anew, and one of them waits for the half-minute that a start leaves before it looks for updates. */
const BUILDERS = /\/(package|commands)\.display\.test\.ts$/;

/**
 * A run ends with its slowest file, which should therefore begin first. Before the runner has seen a file's duration it
 * goes by size, and that is right for all but these.
 */
export class SlowestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isBuilder = ({ moduleId }: TestSpecification) => BUILDERS.test(moduleId);
    return [...sorted.filter(isBuilder), ...sorted.filter((file) => !isBuilder(file))];
  }
}
