import { readFileSync } from 'node:fs';
import { afterAll, expect, vi } from 'vitest';

// One process runs file after file, and keeps the modules. One that replaces some needs all that rest on them anew, and so
// does the next.
if (readFileSync(String(expect.getState().testPath), 'utf8').includes('vi.mock(')) {
  vi.resetModules();
  afterAll(() => void vi.resetModules());
}
