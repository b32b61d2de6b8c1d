import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';
import { projectFolder } from '../paths';

const FONT = 'noto-color-emoji-emoji-400-normal';
const HEADER_BYTES = 44;
const ENTRY_BYTES = 20;

/** What the servers of both the application and its tests have. */
interface PageServer {
  middlewares: {
    use(handle: (request: IncomingMessage, response: ServerResponse, next: () => void) => void): unknown;
  };
}

/**
 * The font draws every emoji in two forms, and the engine uses the smaller one. The other is four fifths of the file, which
 * each page that shows an emoji would unpack.
 */
export function leanEmojiFont() {
  return {
    name: 'lean-emoji-font',
    configureServer({ middlewares }: PageServer) {
      middlewares.use(({ url = '' }, response, next) => {
        if (url.includes(`/${FONT}.woff`)) response.end(leanFont());
        else next();
      });
    },
    generateBundle(_options: unknown, bundle: Record<string, { type: string; fileName: string; source?: unknown }>) {
      for (const file of Object.values(bundle))
        if (file.type === 'asset' && file.fileName.includes(FONT)) file.source = leanFont();
    },
  };
}

function leanFont(): Buffer {
  const file = join(projectFolder, 'node_modules/@fontsource/noto-color-emoji/files', `${FONT}.woff`);
  return withoutTable(readFileSync(file), 'SVG ');
}

/** A header, an entry for each table, and the tables: https://www.w3.org/TR/WOFF/ */
function withoutTable(font: Buffer, unwanted: string): Buffer {
  const entries = Array.from({ length: font.readUInt16BE(12) }, (_, index) => {
    const start = HEADER_BYTES + index * ENTRY_BYTES;
    return Buffer.from(font.subarray(start, start + ENTRY_BYTES));
  }).filter((entry) => entry.toString('latin1', 0, 4) !== unwanted);

  let end = HEADER_BYTES + entries.length * ENTRY_BYTES;
  let unpackedBytes = 12 + entries.length * 16;
  const tables = entries.map((entry) => {
    const start = entry.readUInt32BE(4);
    const bytes = entry.readUInt32BE(8);
    const table = Buffer.alloc(wholeWords(bytes));
    font.copy(table, 0, start, start + bytes);
    entry.writeUInt32BE(end, 4);
    end += table.length;
    unpackedBytes += wholeWords(entry.readUInt32BE(12));
    return table;
  });

  const header = Buffer.from(font.subarray(0, HEADER_BYTES));
  header.writeUInt32BE(end, 8);
  header.writeUInt16BE(entries.length, 12);
  header.writeUInt32BE(unpackedBytes, 16);
  return Buffer.concat([header, ...entries, ...tables]);
}

const wholeWords = (bytes: number) => (bytes + 3) & ~3;
