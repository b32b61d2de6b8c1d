import { startProgram } from '../startProgram';
import { utf8Environment } from '../utf8Environment';

/** Each desktop brings one of them along, and hardly any all. */
const PROGRAMS: [program: string, argsFor: (title: string, text: string) => string[]][] = [
  ['zenity', (title, text) => ['--warning', '--no-markup', `--title=${title}`, `--text=${text}`]],
  ['kdialog', (title, text) => ['--title', title, '--sorry', text]],
  ['xmessage', (title, text) => ['-center', '-title', title, text]],
];

/** Else a box that the user has closed by Escape would look like one that never showed. */
const CLOSING_IS_NO_FAILURE = { ZENITY_CANCEL: '0', ZENITY_ESC: '0' };
const PATIENCE_MS = 3000;

/** A box of the desktop's own, which stays when this process ends. False where none could show. */
export async function showPlainBox(title: string, text: string): Promise<boolean> {
  const env = { ...(await utf8Environment()), ...CLOSING_IS_NO_FAILURE };
  for (const [program, argsFor] of PROGRAMS) {
    if (await startProgram(program, argsFor(title, text), { env, patienceMs: PATIENCE_MS })) return true;
  }
  return false;
}
