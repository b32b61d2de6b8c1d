/*
 * Drives the file service of a started host against a temporary folder. It covers paths and file
 * URIs as equal names, and the wording of failures.
 */
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { pathToFileURL } from 'node:url';
import { expect, test } from 'vitest';
import { startHost, temporaryFolder } from '../../testing/startHost';
import { TYPES } from '../container';

const fileService = async () => (await startHost()).container.get(TYPES.FileService);

test('a path and its file URI name the same file, whatever characters it holds', async () => {
  const files = await fileService();
  // The percent sign, the hash and the question mark mean something in a URI; left unescaped, the
  // hash would cut the name off at "100% ".
  const path = join(temporaryFolder(), '100% #1?.txt');
  expect([files.existsSync(path), await files.exists(path)]).toEqual([false, false]);
  // The second text is shorter than the first, so any remainder of the old one would show in the
  // reads.
  files.writeFileSync(path, 'old and long');
  files.writeFileSync(pathToFileURL(path), 'new');
  expect(await files.exists(pathToFileURL(path))).toBe(true);
  expect([String(await files.readFile(path)), await text(files.readFileStream(path))]).toEqual(['new', 'new']);
});

test('a failure says what was tried', async () => {
  const files = await fileService();
  // The folder "no" is missing too, so writing fails as well as reading.
  const missing = join(temporaryFolder(), 'no/file');
  expect(() => files.readFileSync(missing)).toThrow(/^Error reading file synchronously: ENOENT/);
  await expect(files.readFile(missing)).rejects.toThrow(/^Error reading file asynchronously: ENOENT/);
  expect(() => files.writeFileSync(missing, '')).toThrow(/^Error writing file synchronously: ENOENT/);
  const refusal = 'Failed while trying to validate resource:\n "https://a.example/"';
  expect(() => files.existsSync(new URL('https://a.example'))).toThrow(refusal);
  await expect(files.exists(new URL('https://a.example'))).rejects.toThrow(refusal);
});
