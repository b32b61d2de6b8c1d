import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { Link } from '../engine/Pipe';
import { DrawingPainter } from './DrawingPainter';

const bad = (number = 0) => Buffer.from(`<svg id="bad ${number}"/>`);
const GOOD = Buffer.from('<svg id="good"/>');

let painter: DrawingPainter;
let badTries: number;
let goodTries: number;

beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  badTries = 0;
  goodTries = 0;
  const send = async (_method: string, { expression }: { expression: string }) => {
    const [, content = ''] = /base64,([^"]*)/.exec(expression) ?? [];
    if (atob(content).includes('good')) goodTries++;
    if (!atob(content).includes('bad')) return { result: { value: 'a picture' } };
    badTries++;
    return new Promise(() => {});
  };
  const page = { send, tell: () => {} } as unknown as Link;
  painter = new DrawingPainter(async () => ({ page, close: () => {} }));
});

test('a drawing that hangs is not tried again at each redraw, but later, when the machine may have more time', async () => {
  const paintBad = async () => {
    const painting = painter.paint(bad());
    await vi.advanceTimersByTimeAsync(10_000);
    return painting;
  };
  for (let redraw = 0; redraw < 3; redraw++) expect(await paintBad()).toBeUndefined();
  expect(badTries).toBe(2);
  await vi.advanceTimersByTimeAsync(600_000);
  await paintBad();
  expect(badTries).toBe(4);
});

test('a flood of drawings that hang holds up none that comes after it', async () => {
  for (let number = 0; number < 50; number++) void painter.paint(bad(number));
  const painting = painter.paint(GOOD);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await Promise.race([painting, 'nothing yet'])).toBe('a picture');
});

test('a drawing that was shown a while ago is not painted again', async () => {
  for (let time = 0; time < 3; time++) expect(await painter.paint(GOOD)).toBe('a picture');
  expect(goodTries).toBe(1);
  for (let number = 0; number < 100; number++) await painter.paint(Buffer.from(`<svg id="${number}"/>`));
  await painter.paint(GOOD);
  expect(goodTries).toBe(2);
});
