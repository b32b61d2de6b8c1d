import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, relative } from 'node:path';
import type { SerializedError, TestCase, TestModule } from 'vitest/node';
import { projectFolder } from './paths';

export interface Outcome {
  passed: number;
  /** What failed, each with its reasons: the runner's own lines lie far above the closing one. */
  failures: string[];
  /** What failed at first and passed then, where a second try is allowed. */
  unsteady: string[];
}

/** So many files leave most cores idle. */
const LAST_FILES = 2;

/** Leaves a run's outcome in the file that `NERLO_OUTCOME` names, and tells the parent when only the last files still run. */
export default class RunReport {
  private filesLeft = 0;

  onTestRunStart(files: readonly unknown[]): void {
    this.filesLeft = files.length;
  }

  onTestModuleEnd(): void {
    this.filesLeft -= 1;
    if (this.filesLeft === LAST_FILES) process.send?.('The last files run.');
  }

  onTestRunEnd(modules: readonly TestModule[], outside: readonly SerializedError[]): void {
    const testsOf = (state: 'passed' | 'failed') => modules.flatMap((module) => [...module.children.allTests(state)]);
    const broken = modules.flatMap((module) =>
      module.errors().map((error) => `${fileOf(module)}\n${reasonsOf(error)}`),
    );
    const passed = testsOf('passed');
    const outcome: Outcome = {
      passed: passed.length,
      failures: [...broken, ...testsOf('failed').map(tell), ...outside.map(reasonsOf)],
      unsteady: passed.filter((test) => test.diagnostic()?.flaky).map(tell),
    };
    const file = process.env.NERLO_OUTCOME ?? '';
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, JSON.stringify(outcome));
    // Else it would stay, only to hear of its parent's end (`endWithParent`).
    process.channel?.unref();
  }
}

const fileOf = ({ moduleId }: TestModule) => relative(projectFolder, moduleId);

const tell = (test: TestCase) =>
  `${fileOf(test.module)}: ${test.fullName}\n${test.result().errors?.map(reasonsOf).join('\n')}`;

/** A wait that ran out of time says what it waited for in its cause. */
function reasonsOf({ stack = '', message, cause }: SerializedError): string {
  return `${stack.includes(message) ? stack : `${message}\n${stack}`}${cause ? `\nCaused by ${reasonsOf(cause as SerializedError)}` : ''}`;
}
