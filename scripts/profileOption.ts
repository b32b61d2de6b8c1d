import { join } from 'node:path';
import { localFolder } from './paths';

/** Every copy of the project is an installation of its own, and can run beside another and beside an installed messenger. */
export const profileFolder = (name = 'default') => join(localFolder, 'profiles', name);

/** Takes "--profile NAME" out of a command line, and gives that installation's own application-data folder. */
export function profileOption(args: string[]): { appDataFolder?: string; otherArgs: string[] } {
  const words = args.flatMap((arg) => (arg.startsWith('--profile=') ? ['--profile', arg.slice(10)] : arg));
  const at = words.indexOf('--profile');
  if (at === -1) return { otherArgs: args };
  const name = words[at + 1] ?? '';
  if (!/^[\p{L}\d][\p{L}\d_-]{0,39}$/u.test(name)) {
    throw new Error('A profile needs a name of letters and digits: npm start -- --profile ben');
  }
  return { appDataFolder: profileFolder(name), otherArgs: words.toSpliced(at, 2) };
}
