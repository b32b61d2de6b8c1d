/*
 * Runs importsIn over the forms in which scripts and style sheets name another file.
 */
import { expect, test } from 'vitest';
import { importsIn } from './importsIn';

test.each([
  "import type { A } from '../b';",
  "export * from '../b';",
  "import '../b';",
  "await import(\n  '../b'\n);",
  "await import(\n  // Seldom needed.\n  '../b'\n);",
  "await import(/* seldom needed */ '../b');",
  'await import(`../b`);',
  "import.meta.glob<() => Promise<A>>('../b');",
  "new Worker(new URL('../b', import.meta.url));",
  '@import "../b";',
  '.a { composes: c from "../b"; }',
])('finds the import in %j', (source) => {
  // For a form that spans several lines, the line reported is where the match opens, not where the
  // specifier stands.
  expect(importsIn(`\n${source}`)).toEqual([{ specifier: '../b', line: 2 }]);
});
