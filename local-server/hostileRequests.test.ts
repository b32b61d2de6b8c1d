// Walks the table of routes, so that whatever an area adds is tried too.
import { request as send } from 'node:http';
import { io } from 'socket.io-client';
import { describe, expect, onTestFinished, test } from 'vitest';
import { areas } from './areas';
import type { Area, Route } from './core';
import { startForTest } from './testing';
import { fieldNamesOf } from './testing/exampleOf';
import { openScene, paramsOf, RUBBISH, SECRET, spoilt } from './testing/hostileScene';

const addressOf = ({ method, segments }: Route) => `${method} /${segments.join('/')}`;
/**
 * The address comes first in each pair, so it fills the %s in the test names.
 */
const routes = areas.flatMap((area: Area) => area.routes ?? []).map((route) => [addressOf(route), route] as const);

/** What anybody may do who knows of the room: knock, and learn that they have no such chat. */
const OPEN_TO_STRANGERS = [
  'POST /api/v2/room/:roomId/request',
  'GET /api/v2/user/history/chat/:roomID',
  'GET /api/v2/user/callHistory/chat/:roomID',
];
/**
 * The pattern is anchored at the method, and the word boundary ends the last part: "lang" also
 * covers addresses below it, but not one that goes on as "language".
 */
const OPEN_WITHOUT_TOKEN =
  /^\w+ \/(api\/system|api\/document\/view\/redirect|updates|uaa|maps|stickers|assets|webdav|api\/v2\/(test|lang|file|avatar|link|otp|signin|user\/(signin|login)))\b/;

describe.each(routes)('%s', (address, route) => {
  test('keeps out a stranger and a forged token', async () => {
    const scene = await openScene();
    const input = scene.inputFor(route);
    const before = scene.everything();

    if (!OPEN_WITHOUT_TOKEN.test(address)) expect((await scene.call(route, input, 'forged')).status).toBe(401);
    // An input without any of Anna's ids would say nothing about a stranger's rights, so it goes
    // straight to the comparison of the state.
    if (scene.aimsAtAnna(input)) {
      const { status, answer } = await scene.call(route, input, scene.strangerToken(route));
      // Checked before the early return, so even the addresses open to strangers must not give
      // away the secret.
      expect(answer).not.toContain(SECRET);
      if (OPEN_TO_STRANGERS.includes(address)) return;
      // Not 400: a refusal of the example's form would say nothing about rights.
      expect([401, 403, 404]).toContain(status);
    }
    expect(scene.everything()).toEqual(before);
  });

  test('changes nothing for rubbish that it refuses, and fails on none', async () => {
    const scene = await openScene();
    const good = scene.inputFor(route);
    // Rubbish replaces the whole body first, then comes JSON that breaks off, then a good body
    // with one bad field.
    const bodies = route.body ? [...RUBBISH, '{"cut', ...spoilt(good.body, fieldNamesOf(route.body))] : [];
    const inputs = [
      ...spoilt(good.params, paramsOf(route)).map((params) => ({ ...good, params })),
      ...spoilt(good.query, fieldNamesOf(route.query)).map((query) => ({ ...good, query })),
      ...bodies.map((body) => ({ ...good, body })),
    ];

    // Each snapshot serves twice, as the state after one input and before the next, so the tables
    // are read once per input.
    let before = scene.everything();
    for (const input of inputs) {
      const { status, isRefused } = await scene.call(route, input, scene.ownToken(route));
      const tried = JSON.stringify(input).slice(0, 300);
      expect(status, tried).toBeLessThan(500);
      // The spread keeps the same params object unless it was replaced, so this picks out the
      // inputs with a spoilt address.
      if (input.params !== good.params && route.method !== 'GET') expect(isRefused, tried).toBe(true);
      const after = scene.everything();
      if (isRefused || route.method === 'GET') expect(after, tried).toEqual(before);
      // Moves on even after an accepted input, or its change would be blamed on the next refusal.
      before = after;
    }
  }, 120_000);
});

// The headers are tried on both ways in, HTTP and socket, which must agree. A different port on
// localhost counts as foreign.
test.each([
  [{ Origin: 'http://app.localhost' }, true],
  [{ Origin: 'https://elsewhere.example' }, false],
  [{ Origin: 'http://localhost:8080' }, false],
  [{ Origin: 'null' }, false],
  [{ Host: 'localhost.elsewhere.example' }, false],
])('a request and a socket with %j get in: %s', async (headers, isAdmitted) => {
  const { address } = await startForTest();
  const status = await new Promise((resolve) =>
    send(`${address}/api/v2/test`, { headers }, (answer) => resolve(answer.resume().statusCode)).end(),
  );
  // With websocket as the only transport there is no polling request first, and forceNew keeps the
  // socket from sharing an earlier connection.
  const socket = io(`${address}/melboenterprise`, { transports: ['websocket'], extraHeaders: headers, forceNew: true });
  // Closes the socket even when the expectation fails, and ends the client's attempts to
  // reconnect.
  onTestFinished(() => void socket.close());
  const hasConnected = await new Promise((resolve) =>
    socket.on('connect', () => resolve(true)).on('connect_error', () => resolve(false)),
  );

  expect([status, hasConnected]).toEqual([isAdmitted ? 200 : 403, isAdmitted]);
});

test('two installations share no link code', async () => {
  // Both servers start separately, so equal codes would mean that they are fixed instead of made
  // for each installation.
  const codes = (await Promise.all([startForTest(), startForTest()])).flatMap(({ links }) => Object.values(links));
  expect(new Set(codes).size).toBe(codes.length);
});
