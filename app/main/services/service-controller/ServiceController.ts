import { execSync } from 'node:child_process';
import type { Logger } from '../../../shared/logging';

export function runCommand(commandLine: string): Buffer {
  return execSync(commandLine, { windowsHide: true, stdio: 'pipe' });
}

/** Asks the operating system about its services. This base knows none, so it never starts or stops one. */
export class ServiceController {
  constructor(
    protected readonly logger: Logger,
    private readonly run: typeof runCommand,
  ) {}

  /** Blocks until the command has ended. */
  executeCommand(commandLine: string): Buffer | false {
    this.logger.debug(commandLine);
    try {
      return this.run(commandLine);
    } catch (error) {
      this.logger.error(`Error: ${(error as Error).message}`);
      return false;
    }
  }

  status(_name: string): Buffer | false {
    return false;
  }

  isExists(name: string): boolean {
    return this.status(name) !== false;
  }

  isRunning(name: string): boolean {
    const output = this.status(name);
    return output !== false && output.includes('RUNNING');
  }

  start(_name: string): void {}

  stop(_name: string): void {}

  restart(_name: string): void {}
}

// The one service that the host needs exists on Windows only.
export class LinuxServiceController extends ServiceController {}
export class DarwinServiceController extends ServiceController {}
