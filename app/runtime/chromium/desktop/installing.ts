import { spawn } from 'node:child_process';
import { ignore } from '../../common/promises';

// The shell stays as the parent: pkexec serves no orphan. Whatever happens, the application comes back. It finds the reason
// of a failure beside the package, unless the user has closed the password prompt, which is 126.
const SCRIPT = `
file=$1; shift
reason=$(pkexec dpkg -i "$file" 2>&1 >/dev/null); code=$?
[ $code = 0 ] || [ $code = 126 ] || printf '%s' "$reason" > "$file.refused"
exec "$@"`;

/** Installs a Debian package, for which the system asks the user's password. Outlives this process. */
export function installPackage(file: string, thenRun: readonly string[]): void {
  spawn('sh', ['-c', SCRIPT, 'sh', file, ...thenRun], { detached: true, stdio: 'ignore' })
    .on('error', ignore)
    .unref();
}
