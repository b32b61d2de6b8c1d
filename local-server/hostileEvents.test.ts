// Walks the table of events, so that whatever an area adds is tried too.
import { describe, expect, test } from 'vitest';
import { areas } from './areas';
import type { Area } from './core';
import { Client, startWithPeople } from './testing';
import { exampleOf, fieldNamesOf } from './testing/exampleOf';
import { openScene, RUBBISH, spoilt } from './testing/hostileScene';

const events = areas.flatMap((area: Area) => area.events ?? []).map((event) => [event.name, event] as const);

describe.each(events)('the event %s', (name, { schema }) => {
  test('keeps out a stranger and a socket that has not logged in', async () => {
    const scene = await openScene();
    const payload = exampleOf(schema, scene.known);
    const before = scene.everything();
    const nobody = new Client(scene.server.address, '', 'forged');

    // The stranger to the server gets one code, while a person who is logged in but lacks the
    // right gets another, below.
    expect(await nobody.emit(name, payload)).toEqual({ socketerror: [{ code: 4100001, command: name }] });
    // Only a payload that aims at Anna's things can show that Yulia has no right to them.
    if (scene.aimsAtAnna(payload)) {
      const code = expect.toBeOneOf([4100002, 4100003]);
      expect(await scene.yulia.emit(name, payload)).toEqual({ socketerror: [{ code, command: name }] });
    }
    // Neither attempt may have sent Anna anything, even if the stored state stayed the same.
    expect(await scene.anna.news()).toEqual({});
    expect(scene.everything()).toEqual(before);
  });

  test('changes nothing for rubbish that it refuses, and fails on none', async () => {
    const scene = await openScene();
    // Moves along with each round, because a payload that is accepted may change the scene. A
    // refusal is then compared with the state just before it.
    let before = scene.everything();

    // First no payload at all, then rubbish in place of the whole payload, then a good payload
    // with one field spoilt.
    for (const payload of [undefined, ...RUBBISH, ...spoilt(exampleOf(schema, scene.known), fieldNamesOf(schema))]) {
      const { socketerror } = await scene.anna.emit(name, payload);
      // Labels a failure with the payload behind it. JSON.stringify gives undefined for undefined,
      // hence the optional call.
      const tried = JSON.stringify(payload)?.slice(0, 300);
      expect(socketerror?.[0].code, tried).not.toBe(4100000);
      // This holds in one direction only: a payload that fits the schema may still be refused, for
      // instance for an id that does not exist.
      if (!schema.safeParse(payload).success) expect(socketerror, tried).toHaveLength(1);
      const after = scene.everything();
      if (socketerror) expect(after, tried).toEqual(before);
      before = after;
    }
  }, 120_000);
});

test('no login ends the server, whatever it carries', async () => {
  const { server, anna } = await startWithPeople();
  const nobody = new Client(server.address, '', '');

  for (const payload of [...RUBBISH, ...spoilt({ token: 'forged', processId: 'test' }, ['token', 'processId'])]) {
    expect(await nobody.emit('login', payload)).toEqual({ socketerror: [{ code: expect.any(Number) }] });
  }
  // An answer to Anna shows that the server is still running after all of these.
  expect((await anna.ask('GET /user/info')).status).toBe(200);
});
