import type { Protocol } from 'devtools-protocol';
import type { Link } from '../engine/Pipe';
import { type DrawingTrial, MOST_BYTES } from './DrawingTrial';

type Paused = Protocol.Fetch.RequestPausedEvent;

/** Of several types the browser takes the last one, in any spelling. */
function isDrawing({ responseHeaders = [], responseStatusCode = 0 }: Paused): boolean {
  const has = (wanted: string, content: RegExp) =>
    responseHeaders.some(({ name, value }) => name.toLowerCase() === wanted && content.test(value));
  const isMoved = [301, 302, 303, 307, 308].includes(responseStatusCode) && has('location', /./);
  return has('content-type', /svg/i) && !isMoved;
}

/**
 * Holds other people's drawings (SVG) until it is certain that they are drawn in no time: a page that meets a bad one hangs,
 * even if it never shows it.
 */
export function guardDrawings(link: Link, trial: DrawingTrial, isOwnFile: (url: string) => boolean): void {
  link.on('Fetch.requestPaused', (paused) => {
    const { resourceType, request, requestId } = paused;
    if (resourceType !== 'Image') return;
    if (!isDrawing(paused) || isOwnFile(request.url)) return link.tell('Fetch.continueRequest', { requestId });
    passOn(link, trial, paused).catch(() =>
      link.tell('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' }),
    );
  });
}

async function passOn(link: Link, trial: DrawingTrial, paused: Paused): Promise<void> {
  const { requestId, responseStatusCode = 200, responseHeaders = [] } = paused;
  const drawing = await readDrawing(link, requestId);
  if (!(await trial.isQuick(drawing))) throw new Error('It holds a page up');
  await link.send('Fetch.fulfillRequest', {
    requestId,
    responseCode: responseStatusCode,
    // The rest describes the content as it was sent, which may have been packed.
    responseHeaders: [
      ...responseHeaders.filter(({ name }) => !/^content-/i.test(name)),
      { name: 'Content-Type', value: 'image/svg+xml' },
    ],
    body: drawing.toString('base64'),
  });
}

async function readDrawing(link: Link, requestId: string): Promise<Buffer> {
  const { stream: handle } = await link.send('Fetch.takeResponseBodyAsStream', { requestId });
  let drawing = Buffer.alloc(0);
  for (let isWhole = false; !isWhole; ) {
    const { data, base64Encoded, eof } = await link.send('IO.read', { handle });
    drawing = Buffer.concat([drawing, Buffer.from(data, base64Encoded ? 'base64' : 'utf8')]);
    if (drawing.length > MOST_BYTES) throw new Error('It is too large');
    isWhole = eof;
  }
  link.tell('IO.close', { handle });
  return drawing;
}
