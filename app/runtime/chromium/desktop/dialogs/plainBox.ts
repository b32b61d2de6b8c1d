import { spawn } from 'node:child_process';

/** Each desktop brings one of them along, and hardly any all. */
const PROGRAMS: [program: string, argsFor: (title: string, text: string) => string[]][] = [
  ['zenity', (title, text) => ['--warning', '--no-markup', `--title=${title}`, `--text=${text}`]],
  ['kdialog', (title, text) => ['--title', title, '--sorry', text]],
  ['xmessage', (title, text) => ['-center', '-title', title, text]],
];

function begins(program: string, args: string[]): Promise<boolean> {
  return new Promise((resolve) => {
    const child = spawn(program, args, { detached: true, stdio: 'ignore' });
    child.once('spawn', () => resolve(true)).once('error', () => resolve(false));
    child.unref();
  });
}

/** A box of the desktop's own, which stays when this process ends. False where there is none. */
export async function showPlainBox(title: string, text: string): Promise<boolean> {
  for (const [program, argsFor] of PROGRAMS) if (await begins(program, argsFor(title, text))) return true;
  return false;
}
