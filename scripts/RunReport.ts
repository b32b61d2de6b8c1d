import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, relative } from 'node:path';
import type { SerializedError, TestModule } from 'vitest/node';
import { projectFolder } from './paths';

export interface Outcome {
  passed: number;
  /** What failed, each with its reasons: the runner's own lines lie far above the closing one. */
  failures: string[];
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
    const failures = modules.flatMap((module) => {
      const file = relative(projectFolder, module.moduleId);
      return [
        ...module.errors().map((error) => `${file}\n${reasonsOf(error)}`),
        ...[...module.children.allTests('failed')].map(
          (test) => `${file}: ${test.fullName}\n${test.result().errors?.map(reasonsOf).join('\n')}`,
        ),
      ];
    });
    const passed = modules.reduce((sum, module) => sum + [...module.children.allTests('passed')].length, 0);
    const outcome: Outcome = { passed, failures: [...failures, ...outside.map(reasonsOf)] };
    const file = process.env.NERLO_OUTCOME ?? '';
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, JSON.stringify(outcome));
  }
}

/** A wait that ran out of time says what it waited for in its cause. */
function reasonsOf({ stack = '', message, cause }: SerializedError): string {
  return `${stack.includes(message) ? stack : `${message}\n${stack}`}${cause ? `\nCaused by ${reasonsOf(cause as SerializedError)}` : ''}`;
}
