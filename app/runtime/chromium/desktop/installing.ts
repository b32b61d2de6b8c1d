import { spawn } from 'node:child_process';
import { ignore } from '../../common/promises';

// The shell stays as the parent: pkexec serves no orphan. A refused password still brings the application back.
const SCRIPT = 'file=$1; shift; pkexec dpkg -i "$file"; exec "$@"';

/** Installs a Debian package, for which the system asks the user's password. Outlives this process. */
export function installPackage(file: string, thenRun: readonly string[]): void {
  spawn('sh', ['-c', SCRIPT, 'sh', file, ...thenRun], { detached: true, stdio: 'ignore' })
    .on('error', ignore)
    .unref();
}
