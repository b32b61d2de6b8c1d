import { gzipSync } from 'node:zlib';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startTrial, type Trial } from '../../testing/trialRuntime';
import { startWebServer, type WebServer } from '../../testing/webServer';

const draw = (parts: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 64 64">${parts}</svg>`;
const SHAPE = '<path d="M0 0h64v64z"/>';
const AROUND =
  '<clipPath id="round"><circle cx="32" cy="32" r="32"/></clipPath><style>path{clip-path:url(#round)}</style>';

/** Each level shows the one below it `copies` times. */
function laugh(levels: number, copies: number, lowest: string): string {
  const level = (number: number) =>
    `<g id="l${number}">${number ? `<use href="#l${number - 1}"/>`.repeat(copies) : lowest}</g>`;
  return draw(
    `<defs>${Array.from({ length: levels }, (_, number) => level(number)).join('')}</defs><use href="#l${levels - 1}"/>`,
  );
}

function maskMasks(): string {
  const masks = [0, 1, 2, 3, 4].map(
    (number) =>
      `<mask id="m${number}">${`<path class="m${number - 1}" fill="#fff" d="M0 0h64v64z"/>`.repeat(300)}</mask>`,
  );
  const rules = masks.map((_, number) => `.m${number}{mask:url(#m${number})}`);
  return draw(`<style>${rules.join('')}</style>${masks.join('')}<path class="m4" d="M0 0h64v64z"/>`);
}

const DRAWINGS: Record<string, string> = {
  plain: draw(SHAPE),
  'as large as its picture': draw(SHAPE).replaceAll('"64"', '"256"'),
  'with a clip and a style': draw(AROUND + SHAPE),
  'of 99 KB': draw(SHAPE.repeat(4200)),
  'of 101 KB': draw(SHAPE.repeat(4400)),
  'with 20 references': draw(AROUND + `${SHAPE}<a href="#"/>`.repeat(19)),
  'with 21 references': draw(AROUND + `${SHAPE}<a href="#"/>`.repeat(20)),
  'of 10^9 parts by 90 references': laugh(10, 10, SHAPE),
  'of 10^6 parts by 19 references': laugh(7, 3, SHAPE.repeat(3000)),
  'of 10^12 parts by 5 references': maskMasks(),
  'with a selector that never ends': draw(
    `<style>${'q~g~g~g~g~g~g~g~g{fill:red}'.repeat(10)}</style>${'<g/>'.repeat(20_000)}`,
  ),
};

/** Each would keep a page that paints it busy for ten seconds, also on a fast machine. */
const dashed = (attribute: string, more = '') =>
  draw(`<g stroke="red" ${attribute}>${'<path d="M0 9h99"/>'.repeat(1000)}${more}</g>`);
const SIZES = 'width="64" height="64"';

/** Seen through a page: the colour in the middle, or nothing for a lost one. */
const LOOKS: Record<string, [drawing: string, color: string | undefined]> = {
  'of one colour': [draw(`<rect ${SIZES} fill="#00f"/>`), '0,0,255,255'],
  'that lets the page through': [draw(`<rect ${SIZES} fill="#00f" opacity=".6"/>`), '0,0,255,153'],
  'that fades in by a rule': [
    draw(`<style>@keyframes a{from{opacity:0}}rect{animation:a 1s .3s both}</style><rect ${SIZES} fill="#00f"/>`),
    '0,0,255,255',
  ],
  'that fades in by an element': [
    draw(`<rect ${SIZES} fill="#00f" opacity="0"><animate attributeName="opacity" values="0;1" dur="1s"/></rect>`),
    '0,0,255,255',
  ],
  'that asks for another picture': [
    draw(`<rect ${SIZES} fill="#00f"/><image ${SIZES} href="SITE/asked" opacity="0"/>`),
    '0,0,255,255',
  ],
  'of endless dashes': [dashed('stroke-dasharray=".0001"'), undefined],
  'of endless dashes in small': [
    dashed('', '<style>@media(max-width:50px){path{stroke-dasharray:.0001}}</style>'),
    '0,0,0,0',
  ],
  'of endless dashes after a while': [
    dashed('', '<set attributeName="stroke-dasharray" to=".0001" begin="2s"/>'),
    '0,0,0,0',
  ],
};

let trial: Trial;
let site: WebServer;
const asked: string[] = [];

beforeAll(async () => {
  trial = await startTrial({ files: { 'pages/own.svg': DRAWINGS['of 101 KB'] as string } });
  site = await startWebServer((request, response) => {
    const name = decodeURIComponent(request.url?.slice(1) ?? '');
    asked.push(name);
    if (name === 'moved') return response.writeHead(302, { 'Content-Type': 'image/svg+xml', Location: '/plain' }).end();
    response.setHeader('Content-Type', 'image/svg+xml');
    if (name === 'under another name') {
      response.writeHead(300, { 'Content-Type': 'image/png, IMAGE/SVG+XML', Location: '/plain' });
      return response.end(DRAWINGS['of 101 KB']);
    }
    if (name === 'endless') {
      const write = () => response.write(SHAPE.repeat(1000), () => response.destroyed || setTimeout(write));
      return write();
    }
    if (name === 'in several parts') {
      response.setHeader('Content-Type', 'multipart/x-mixed-replace; boundary=part');
      return response.end(`--part\r\nContent-Type: image/svg+xml\r\n\r\n${draw(SHAPE)}\r\n--part--\r\n`);
    }
    if (name === 'packed') response.setHeader('Content-Encoding', 'gzip').end(gzipSync(draw(SHAPE)));
    else
      response
        .setHeader('Access-Control-Allow-Origin', '*')
        .end(DRAWINGS[name] ?? LOOKS[name]?.[0].replace('SITE', site.url));
  });
});
afterAll(() => {
  site.close();
  return trial.end();
});

/** The width that the page gets to know; 0 for a lost picture. */
async function load(path: string): Promise<number> {
  const contents = await trial.freshPage();
  return contents.call(async (src) => {
    const picture = Object.assign(new Image(), { src });
    await new Promise((resolve) => {
      picture.onload = resolve;
      picture.onerror = resolve;
    });
    return picture.naturalWidth;
  }, path);
}

test.each([
  ['plain', 64],
  ['as large as its picture', 256],
  ['packed', 64],
  ['moved', 64],
  ['with a clip and a style', 64],
  ['of 99 KB', 64],
  ['with 20 references', 64],
  ['of 101 KB', 0],
  ['endless', 0],
  ['under another name', 0],
  ['in several parts', 0],
  ['with 21 references', 0],
  ['of 10^9 parts by 90 references', 0],
  ['of 10^6 parts by 19 references', 0],
  ['of 10^12 parts by 5 references', 0],
  ['with a selector that never ends', 0],
  ['with a clip and a style', 64],
])('of a foreign drawing %s the page sees a width of %i', async (name, width) => {
  expect(await load(`${site.url}/${encodeURIComponent(name)}`)).toBe(width);
});

test.each(Object.entries(LOOKS))(
  'a foreign drawing %s looks as it should, and holds up no frame',
  async (name, [, color]) => {
    const contents = await trial.freshPage();
    const seen = await contents.call(
      async (src) => {
        const picture = Object.assign(new Image(40, 40), { crossOrigin: 'anonymous', src });
        document.body.append(picture);
        const isLost = await picture.decode().then(
          () => false,
          () => true,
        );
        const start = performance.now();
        let longestMs = 0;
        for (let last = start; last - start < 2500; ) {
          document.body.style.opacity = String(Math.random());
          await new Promise(requestAnimationFrame);
          longestMs = Math.max(longestMs, performance.now() - last);
          last = performance.now();
        }
        const context = new OffscreenCanvas(64, 64).getContext('2d');
        if (!isLost) context?.drawImage(picture, 0, 0);
        return { color: isLost ? undefined : context?.getImageData(32, 32, 1, 1).data.join(), longestMs };
      },
      `${site.url}/${encodeURIComponent(name)}`,
    );
    expect(seen.color).toBe(color);
    expect(seen.longestMs).toBeLessThan(2500);
    expect(asked).not.toContain('asked');
  },
);

test.each([
  [undefined, 256],
  [1920, 1920],
])('a picture of a drawing for which %s pixels are wanted has %i', async (wantedSide, side) => {
  const contents = await trial.freshPage();
  const painted = await contents.paintDrawing(Buffer.from(draw(SHAPE)), wantedSide);
  const [, png = ''] = /base64,([^"]+)/.exec(painted ?? '') ?? [];
  expect(Buffer.from(png, 'base64').readUInt32BE(16)).toBe(side);
});

test("the application's own drawings may be of any size", async () => {
  expect(await load('own.svg')).toBe(64);
});
