import { createReadStream, existsSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type Area, found, open } from '../core';

export const updates = {
  routes: [
    open('GET /updates/:name', ({ state, params }) => {
      const folder = state.options.updatesFolder ?? '';
      const names = existsSync(folder) ? readdirSync(folder) : [];
      // Looked up, never joined as it came: no name can lead out of the folder.
      const name = names.find((each) => each === params.name);
      const file = join(folder, found(name, 'File'));
      return {
        status: 200,
        contentType: file.endsWith('.json') ? 'application/json' : 'application/octet-stream',
        headers: { 'content-length': statSync(file).size },
        body: createReadStream(file),
      };
    }),
  ],
} satisfies Area;
