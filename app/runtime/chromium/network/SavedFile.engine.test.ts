/*
 * Downloads through a real browser from a local server whose answer to a POST stops halfway.
 * `startExport` has a page submit a form and waits for the `download` event; the test then
 * finishes, breaks or abandons the transfer and looks at what the reader gets or what is left in
 * the folder for downloads.
 */
import { readdirSync, rmSync } from 'node:fs';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Download } from '../../api';
import { makeTrialFolder, startTrial, type Trial } from '../../testing/trialRuntime';
import { answerWith, startWebServer, type WebServer } from '../../testing/webServer';
import type { ChromiumSession } from './ChromiumSession';

/** Stands for an extension of the system's own. */
const READER = {
  'reader/manifest.json': JSON.stringify({
    manifest_version: 3,
    name: 'Reader',
    version: '1',
    content_scripts: [{ matches: ['<all_urls>'], js: ['read.js'], run_at: 'document_start' }],
  }),
  'reader/read.js': 'document.documentElement.lang = "read";',
};

let trial: Trial;
let site: WebServer;
/**
 * The latest POST's answer, left open by the server so that a test decides how it ends.
 */
let answer: ServerResponse;
beforeAll(async () => {
  const folder = makeTrialFolder(READER);
  trial = await startTrial({ folder, browserSwitches: [`--load-extension=${join(folder, 'app/reader')}`] });
  site = await startWebServer((request, response) => {
    if (request.method !== 'POST') return answerWith('<title>Files</title>')(request, response);
    // Without a type the browser would first read on, to guess it.
    const headers = { 'Content-Type': 'text/csv', 'Content-Disposition': 'attachment; filename="export.csv"' };
    answer = response.writeHead(200, headers);
    answer.write('half');
  });
});
afterAll(async () => {
  await trial.end();
  rmSync(trial.folder, { recursive: true, force: true, maxRetries: 5 });
  site.close();
});

async function startExport() {
  const contents = await trial.visit(site.url, 'persist:outside');
  const session = contents.session as ChromiumSession;
  // Listens before the form is sent; without a listener the session would cancel the download.
  const begun = new Promise<Download>((resolve) => session.onDownload(resolve));
  await contents.call(() => {
    // Without an `action` the form posts to the page's own address, which is why the download's
    // `url` is the site's.
    const form = Object.assign(document.createElement('form'), { method: 'POST' });
    document.body.appendChild(form).submit();
  });
  const { content, ...download } = await begun;
  if (!content) throw new Error('Nothing to read');
  return { contents, content, download, left: () => readdirSync(join(session.folder, 'downloads')) };
}

test('gives on an answer while it grows, and keeps nothing of it', async () => {
  const { content, download, left } = await startExport();
  // The answer has no `Content-Length`, so its size is unknown and reported as 0.
  expect(download).toEqual({ url: `${site.url}/`, fileName: 'export.csv', sizeBytes: 0 });
  // The rest is sent after the first piece has arrived, so a reader that waited for the whole file
  // would hang here.
  content.once('data', () => answer.end(', whole'));

  expect(await text(content)).toBe('half, whole');
  await expect.poll(left).toEqual([]);
});

test('an answer that breaks off never passes for a whole one', async () => {
  const { content, left } = await startExport();
  content.once('data', () => answer.destroy());

  await expect(text(content)).rejects.toThrow('did not get the whole file');
  await expect.poll(left).toEqual([]);
});

test('a download that nobody wants ends at the server, too', async () => {
  const { content, left } = await startExport();
  const closed = new Promise((resolve) => answer.once('close', resolve));
  content.destroy();

  await closed;
  await expect.poll(left).toEqual([]);
});

test("the system's own extensions see no outside page", async () => {
  const contents = await trial.visit(site.url, 'persist:outside');

  // `read.js` would have set it to `read` at the start of the document.
  expect(await contents.call(() => document.documentElement.lang)).toBe('');
});

test('a running download holds up neither its page nor the end of the application', async () => {
  const { contents, content } = await startExport();
  contents.destroy();
  await trial.runtime.app.exit(0);

  // Nothing had read the file yet: the breaking off is kept in its state and thrown at the first
  // read.
  await expect(text(content)).rejects.toThrow('did not get the whole file');
});
