import type { Protocol } from 'devtools-protocol';
import type { Link } from '../engine/Pipe';
import { type DrawingPainter, MOST_BYTES } from './DrawingPainter';

/** A drawing that fills any place has no size of its own. */
const OF_PICTURE = /^<svg [^>]* width="(\d+)" height="(\d+)"><image [^>]*href="data:image\/png;base64,([^"]+)"/;

type Paused = Protocol.Fetch.RequestPausedEvent;

/** Of several types the browser takes the last one, in any spelling. */
function isDrawing({ responseHeaders = [], responseStatusCode = 0 }: Paused): boolean {
  const has = (wanted: string, content: RegExp) =>
    responseHeaders.some(({ name, value }) => name.toLowerCase() === wanted && content.test(value));
  const isMoved = [301, 302, 303, 307, 308].includes(responseStatusCode) && has('location', /./);
  return has('content-type', /svg|multipart/i) && !isMoved;
}

/**
 * Gives the page a picture of each of other people's drawings (SVG), and never the drawing: a page that meets a bad one
 * hangs, maybe only after a while or at another size.
 */
export function guardDrawings(link: Link, painter: DrawingPainter, isOwnFile: (url: string) => boolean): void {
  link.on('Fetch.requestPaused', (paused) => {
    const { resourceType, request, requestId } = paused;
    if (resourceType !== 'Image') return;
    if (!isDrawing(paused) || isOwnFile(request.url)) return link.tell('Fetch.continueRequest', { requestId });
    passOn(link, painter, paused).catch(() =>
      link.tell('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' }),
    );
  });
}

/**
 * The picture alone, where it has the size that the drawing has: for a drawing the page makes a document of its own, and that
 * takes longer than all the rest.
 */
function toLightest(drawing: string): { type: string; body: string } {
  const [, width, height, body = ''] = OF_PICTURE.exec(drawing) ?? [];
  const header = Buffer.from(body.slice(0, 32), 'base64');
  const hasOwnSize = body && header.readUInt32BE(16) === Number(width) && header.readUInt32BE(20) === Number(height);
  if (hasOwnSize) return { type: 'image/png', body };
  return { type: 'image/svg+xml', body: Buffer.from(drawing).toString('base64') };
}

async function passOn(link: Link, painter: DrawingPainter, paused: Paused): Promise<void> {
  const { requestId, responseStatusCode = 200, responseHeaders = [] } = paused;
  const picture = await painter.paint(await readDrawing(link, requestId));
  if (!picture) throw new Error('It cannot be painted');
  const { type, body } = toLightest(picture);
  await link.send('Fetch.fulfillRequest', {
    requestId,
    responseCode: responseStatusCode,
    // The rest describes the content as it was sent, which may have been packed.
    responseHeaders: [
      ...responseHeaders.filter(({ name }) => !/^content-/i.test(name)),
      { name: 'Content-Type', value: type },
    ],
    body,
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
