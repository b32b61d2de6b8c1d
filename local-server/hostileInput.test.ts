// Walks the tables of routes and events, so that whatever an area adds is tried too.
import { request as send } from 'node:http';
import { io } from 'socket.io-client';
import { describe, expect, onTestFinished, test } from 'vitest';
import { areas } from './areas';
import type { Area, Route } from './core';
import { isParam } from './core/http/routing';
import { Client, connect, type Json, startForTest, startWithPeople } from './testing';
import { exampleOf, fieldNamesOf } from './testing/exampleOf';

/**
 * Gives the address with its parameter names left in, which is the form that the two lists of open
 * addresses below are written in. It also names the tests.
 */
const addressOf = ({ method, segments }: Route) => `${method} /${segments.join('/')}`;
const routes = areas.flatMap((area: Area) => area.routes ?? []).map((route) => [addressOf(route), route] as const);
const events = areas.flatMap((area: Area) => area.events ?? []).map((event) => [event.name, event] as const);

const SECRET = 'Takeover';
/**
 * Among them are a quote that would end an SQL text, a path that climbs, a key with a meaning of
 * its own in JavaScript, and half a surrogate pair. "3-" is the prefix of a room with no id behind
 * it.
 */
const ODD_TEXTS = ["' OR 1=1 --", '../../server.db', '__proto__', '%', '\u0000', '\ud800', '3-', '1--', '-1'];
/**
 * The first value survives JSON and then throws a TypeError wherever code turns it into a text or
 * a number, since neither of its two methods can be called.
 */
const RUBBISH = [{ toString: 1, valueOf: 1 }, [[{}]], null, -1.5, 1e300, true, '', 'x'.repeat(5000), ...ODD_TEXTS];

/** What anybody may do who knows of the room: knock, and learn that they have no such chat. */
const OPEN_TO_STRANGERS = [
  'POST /api/v2/room/:roomId/request',
  'GET /api/v2/user/history/chat/:roomID',
  'GET /api/v2/user/callHistory/chat/:roomID',
];
/**
 * Matches the method and the beginning of the path, so one entry covers the longer addresses below
 * it too. For these a forged token need not end in 401.
 */
const OPEN_WITHOUT_TOKEN =
  /^\w+ \/(api\/system|api\/document\/view\/redirect|updates|uaa|maps|stickers|assets|webdav|api\/v2\/(test|lang|file|avatar|link|otp|signin|user\/(signin|login)))\b/;

/** Anna's room with Ben, a message, a pin, a request to join, a call and a conference. Yulia has no part in any of it. */
async function openScene() {
  // The order matters: the room must exist before anything is written or requested in it, and Vera
  // must knock before Anna's list is read, because its first entry supplies requestId.
  const { server, knobs, anna, ben, yulia } = await startWithPeople();
  const created = { name: SECRET, users: ben.id, extLnk: '{"duration":0,"byApproveAccess":1}' };
  const roomId = (await anna.ask('POST /room/', created)).room._id;
  // The room goes by two names, the bare id and the id with "3-" before it. Both are kept, since
  // addresses and schemas use either.
  const roomID = `3-${roomId}`;
  const messageId = knobs.write(anna.id, roomID, SECRET)._id;
  const chatId = (await anna.chat(roomID))._id;
  await anna.emit('pinned', { chatId, state: 1 });
  await (await connect(server, 'vera')).ask(`POST /room/${roomId}/request`);
  const requestId = (await anna.ask(`GET /request/list/room/${roomId}`)).list[0]._id;
  const { confId, confInfo } = await anna.ask('POST /conference', { type: 3, target: roomId });
  await anna.emit('conference_create', { confId });
  knobs.emitAs(ben.id, 'conference_answer', { confId });
  // Message, room and conference all carry the secret, so an answer that leaks one of them can be
  // told by its text.
  const mediaId = knobs.openConference(SECRET).id;
  const moderator = knobs.admitToConference(mediaId, { name: 'Anna', role: 'moderator' });
  // Yulia is a moderator as well, but of another conference. Her token is genuine, and only the
  // conference it belongs to is wrong.
  const outsider = knobs.admitToConference(knobs.openConference().id, { name: 'Yulia', role: 'moderator' });
  // Takes away the news that the preparations caused, so that later news can only come from what
  // the test does.
  await Promise.all([anna.news(), yulia.news()]);

  /** By the names that addresses and schemas give them. */
  const owned = {
    ...{ roomId, roomID, chat: roomID, chatId, pinChatId: chatId, target: roomId },
    ...{ confId, conferenceId: confId, mediaId, participantId: moderator.id },
    ...{ messageId, messageID: messageId, maxMessageId: messageId, requestId, ids: requestId },
  };
  // The added values are not counted as Anna's: an input that names only Ben or Yulia does not aim
  // at her.
  const known: Json = {
    ...owned,
    userId: ben.id,
    toUserId: ben.id,
    id: yulia.id,
    page: 1,
    direction: 'new',
    message: 'text',
  };
  const { store } = server.state;
  // These routes take the token of a conference participant, the others that of a person.
  const isMedia = (route: Route) => route.segments[1] === ':mediaId';

  return {
    server,
    anna,
    yulia,
    known,
    ownToken: (route: Route) => (isMedia(route) ? moderator.token : anna.token),
    strangerToken: (route: Route) => (isMedia(route) ? outsider.token : yulia.token),
    // Searches the input as JSON text, so an id is also found when it is nested or part of a
    // longer one, such as the room id within "3-" and the room id.
    aimsAtAnna: (input: unknown) => Object.values(owned).some((id) => JSON.stringify(input).includes(id)),
    // All rows of all tables and the participants of both conferences, so that comparing two
    // snapshots shows a change in any of them.
    everything: () => [
      ...store.tableNames().map((table) => store.all(`SELECT * FROM ${table}`)),
      ...[mediaId, confInfo.veskoConfId].map((id) => knobs.listConferenceParticipants(id)),
    ],
    inputFor: (route: Route): Input => ({
      params: Object.fromEntries(paramsOf(route).map((name) => [name, known[name] ?? 'text'])),
      query: exampleOf(route.query, known),
      body: exampleOf(route.body, known),
    }),
    async call(route: Route, { params, query, body }: Input, token: string) {
      // Texts go out as they are, so '{"cut' arrives as broken JSON. Other values are written as
      // JSON.
      const text = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
      // URLSearchParams replaces half a surrogate pair, where encodeURIComponent would throw. The
      // empty name yields "=value", and the slice drops the equals sign. An empty text becomes a
      // space, so that the segment does not disappear from the path.
      const escaped = (value: unknown) => new URLSearchParams({ '': text(value) }).toString().slice(1) || '%20';
      const path = route.segments.map((segment) => (isParam(segment) ? escaped(params[segment.slice(1)]) : segment));
      const search = new URLSearchParams(Object.entries(query).map(([name, value]) => [name, text(value)]));
      // Fetch throws when a GET or HEAD has a body. Redirects are not followed, so the status
      // judged is that of the route itself.
      const response = await fetch(`${server.address}/${path.join('/')}?${search}`, {
        method: route.method,
        headers: { 'access-token': token },
        body: ['GET', 'HEAD'].includes(route.method) ? undefined : text(body),
        redirect: 'manual',
      });
      const answer = await response.text();
      // The password sign-in and the refresh say no inside a good envelope.
      const isRefused = response.status >= 400 || /^\{"code":4/.test(answer);
      return { status: response.status, isRefused, answer };
    },
  };
}

interface Input {
  params: Record<string, unknown>;
  query: Record<string, unknown>;
  body: unknown;
}

function paramsOf(route: Route): string[] {
  return route.segments.filter(isParam).map((segment) => segment.slice(1));
}

/** The good fields with one of them spoilt, in every way. */
function spoilt(good: unknown, names: string[]): Record<string, unknown>[] {
  // Two names and the 17 values of RUBBISH give 34 objects, each with one bad field, so a refusal
  // cannot be due to another.
  return names.flatMap((name) => RUBBISH.map((value) => ({ ...(good as object), [name]: value })));
}

describe.each(routes)('%s', (address, route) => {
  test('keeps out a stranger and a forged token', async () => {
    const scene = await openScene();
    const input = scene.inputFor(route);
    const before = scene.everything();

    // The forged token comes with an otherwise good input, so nothing but the token can be the
    // reason for the 401.
    if (!OPEN_WITHOUT_TOKEN.test(address)) expect((await scene.call(route, input, 'forged')).status).toBe(401);
    if (scene.aimsAtAnna(input)) {
      const { status, answer } = await scene.call(route, input, scene.strangerToken(route));
      expect(answer).not.toContain(SECRET);
      // Leaves before the comparison below, because a knock may change the scene.
      if (OPEN_TO_STRANGERS.includes(address)) return;
      // Not 400: a refusal of the example's form would say nothing about rights.
      expect([401, 403, 404]).toContain(status);
    }
    expect(scene.everything()).toEqual(before);
  });

  test('changes nothing for rubbish that it refuses, and fails on none', async () => {
    const scene = await openScene();
    const good = scene.inputFor(route);
    // A route without a schema for its body gets no bad bodies, only bad parameters and queries.
    const bodies = route.body ? [...RUBBISH, '{"cut', ...spoilt(good.body, fieldNamesOf(route.body))] : [];
    const inputs = [
      ...spoilt(good.params, paramsOf(route)).map((params) => ({ ...good, params })),
      ...spoilt(good.query, fieldNamesOf(route.query)).map((query) => ({ ...good, query })),
      ...bodies.map((body) => ({ ...good, body })),
    ];

    for (const input of inputs) {
      // Taken anew for each input, since an earlier one may have been accepted and changed
      // something.
      const before = scene.everything();
      const { status, isRefused } = await scene.call(route, input, scene.ownToken(route));
      const tried = JSON.stringify(input).slice(0, 300);
      expect(status, tried).toBeLessThan(500);
      // Compares identity: only the inputs from the first group carry a params object of their
      // own. A spoilt address must be refused when the method could change something, while a GET
      // may still answer it.
      if (input.params !== good.params && route.method !== 'GET') expect(isRefused, tried).toBe(true);
      // A GET must leave everything as it was even when it succeeds.
      if (isRefused || route.method === 'GET') expect(scene.everything(), tried).toEqual(before);
    }
  }, 120_000);
});

describe.each(events)('the event %s', (name, { schema }) => {
  test('keeps out a stranger and a socket that has not logged in', async () => {
    const scene = await openScene();
    const payload = exampleOf(schema, scene.known);
    const before = scene.everything();
    const nobody = new Client(scene.server.address, '', 'forged');

    // The payload is a good one, so the refusal is about the missing login and not about the form.
    expect(await nobody.emit(name, payload)).toEqual({ socketerror: [{ code: 4100001, command: name }] });
    if (scene.aimsAtAnna(payload)) {
      const code = expect.toBeOneOf([4100002, 4100003]);
      // Yulia is logged in, so she gets past the first check and must fail on her rights. Either
      // of the two codes will do.
      expect(await scene.yulia.emit(name, payload)).toEqual({ socketerror: [{ code, command: name }] });
    }
    expect(await scene.anna.news()).toEqual({});
    expect(scene.everything()).toEqual(before);
  });

  test('changes nothing for rubbish that it refuses, and fails on none', async () => {
    const scene = await openScene();

    for (const payload of [undefined, ...RUBBISH, ...spoilt(exampleOf(schema, scene.known), fieldNamesOf(schema))]) {
      const before = scene.everything();
      const { socketerror } = await scene.anna.emit(name, payload);
      const tried = JSON.stringify(payload)?.slice(0, 300);
      // Without a refusal the code is undefined, which passes here too.
      expect(socketerror?.[0].code, tried).not.toBe(4100000);
      if (!schema.safeParse(payload).success) expect(socketerror, tried).toHaveLength(1);
      // An accepted payload may change the scene, so only refusals are compared.
      if (socketerror) expect(scene.everything(), tried).toEqual(before);
    }
  }, 120_000);
});

test('no login ends the server, whatever it carries', async () => {
  const { server, anna } = await startWithPeople();
  const nobody = new Client(server.address, '', '');

  for (const payload of [...RUBBISH, ...spoilt({ token: 'forged', processId: 'test' }, ['token', 'processId'])]) {
    // The kind of refusal is left open, as long as there is exactly one with a numeric code.
    expect(await nobody.emit('login', payload)).toEqual({ socketerror: [{ code: expect.any(Number) }] });
  }
  expect((await anna.ask('GET /user/info')).status).toBe(200);
});

// The last host begins with "localhost" but is a different one, so a check of the beginning alone
// would admit it. "null" is what browsers send for pages without an origin of their own.
test.each([
  [{ Origin: 'http://app.localhost' }, true],
  [{ Origin: 'https://elsewhere.example' }, false],
  [{ Origin: 'http://localhost:8080' }, false],
  [{ Origin: 'null' }, false],
  [{ Host: 'localhost.elsewhere.example' }, false],
])('a request and a socket with %j get in: %s', async (headers, isAdmitted) => {
  const { address } = await startForTest();
  // The body is not needed, but resume must drain it, or the response would never end.
  const status = await new Promise((resolve) =>
    send(`${address}/api/v2/test`, { headers }, (answer) => resolve(answer.resume().statusCode)).end(),
  );
  const socket = io(`${address}/melboenterprise`, { transports: ['websocket'], extraHeaders: headers, forceNew: true });
  onTestFinished(() => void socket.close());
  // A refused connection resolves to false instead of rejecting, so both cases can be compared
  // with the table.
  const hasConnected = await new Promise((resolve) =>
    socket.on('connect', () => resolve(true)).on('connect_error', () => resolve(false)),
  );

  expect([status, hasConnected]).toEqual([isAdmitted ? 200 : 403, isAdmitted]);
});

test('two installations share no link code', async () => {
  // Puts the codes of both servers into one list. A code that occurs twice makes the set smaller
  // than the list.
  const codes = (await Promise.all([startForTest(), startForTest()])).flatMap(({ links }) => Object.values(links));
  expect(new Set(codes).size).toBe(codes.length);
});
