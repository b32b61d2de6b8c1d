import type { DesktopRuntime } from '../runtime/api';
import type { Container } from '../shared/container';
import { bootstrapMainProcess, type StartOptions } from './bootstrapMainProcess';

/** The application as a process: it quits with whoever started it, and says in one sentence why it can't start. */
export async function runHostProcess(runtime: DesktopRuntime, options?: StartOptions): Promise<Container | undefined> {
  for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) process.on(event, () => void runtime.app.quit());
  try {
    return await bootstrapMainProcess(runtime, options);
  } catch (error) {
    console.error(`Nerlo-Cordo cannot start. ${error instanceof Error ? error.message : error}`);
    process.exitCode = 1;
    await runtime.app.quit();
    return undefined;
  }
}
