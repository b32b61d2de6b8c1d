import { execFile } from 'node:child_process';

/** One that is missing in a single category counts as missing: no program takes any part of it then. */
function hasWorkingUtf8(env: NodeJS.ProcessEnv): Promise<boolean> {
  return new Promise((resolve) => {
    execFile('locale', ['charmap'], { env }, (error, charmap, complaint) => {
      resolve(!error && charmap.trim() === 'UTF-8' && complaint === '');
    });
  });
}

/**
 * For programs that meet any text. Without UTF-8 the browser ends as soon as it is given a file with a Cyrillic name, and a box
 * refuses Russian. A locale that works stays, since keyboards go by it, and so does the user's language in any case.
 */
export async function utf8Environment(): Promise<NodeJS.ProcessEnv> {
  const { env } = process;
  if (await hasWorkingUtf8(env)) return env;
  const language = env.LANGUAGE || env.LC_ALL || env.LC_MESSAGES || env.LANG;
  return { ...env, LC_ALL: 'C.UTF-8', ...(language && { LANGUAGE: language }) };
}
