import { execFileSync } from 'node:child_process';
import { afterEach, expect, test, vi } from 'vitest';
import { utf8Environment } from './utf8Environment';

afterEach(() => void vi.unstubAllEnvs());

const NONE = { LANG: '', LANGUAGE: '', LC_ALL: '', LC_CTYPE: '', LC_MESSAGES: '' };
const MISSING = 'xx_XX.UTF-8';

test.each([
  [{ LANG: 'C' }, { LANGUAGE: 'C', LC_ALL: 'C.UTF-8' }],
  [{ LANG: MISSING }, { LANGUAGE: MISSING, LC_ALL: 'C.UTF-8' }],
  [
    { LANG: 'C.UTF-8', LC_TIME: MISSING },
    { LANGUAGE: 'C.UTF-8', LC_ALL: 'C.UTF-8' },
  ],
  [
    { LANG: 'ru_RU', LANGUAGE: 'pt:en', LC_ALL: 'C' },
    { LANGUAGE: 'pt:en', LC_ALL: 'C.UTF-8' },
  ],
  [{ LANG: 'C.UTF-8' }, { LANGUAGE: '', LC_ALL: '' }],
])('a program gets a UTF-8 locale that works, and the language of %o', async (locale, expected) => {
  for (const [name, value] of Object.entries({ ...NONE, ...locale })) vi.stubEnv(name, value);

  const env = await utf8Environment();

  expect(env).toMatchObject(expected);
  expect(execFileSync('locale', ['charmap'], { env }).toString()).toBe('UTF-8\n');
});
