import { spawn } from 'node:child_process';

/** Lets a program run on by itself. Some stay for as long as the user needs them: only one that fails soon has not started. */
export function startProgram(
  program: string,
  args: readonly string[],
  { env = process.env, patienceMs = 2000 } = {},
): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(program, args, { detached: true, stdio: 'ignore', env });
    const timer = setTimeout(resolve, patienceMs, true);
    const end = (hasStarted: boolean) => {
      clearTimeout(timer);
      resolve(hasStarted);
    };
    child.on('error', () => end(false));
    // The Windows opener ends with 1 also when all went well.
    child.on('exit', (code) => end(code === 0 || process.platform === 'win32'));
    child.unref();
  });
}
