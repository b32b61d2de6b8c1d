import type { Route } from '../core';
import { isParam } from '../core/http/routing';
import { exampleOf } from './exampleOf';
import { connect, type Json, startWithPeople } from './index';

export const SECRET = 'Takeover';
const ODD_TEXTS = ["' OR 1=1 --", '../../server.db', '__proto__', '%', '\u0000', '\ud800', '3-', '1--', '-1'];
export const RUBBISH = [
  { toString: 1, valueOf: 1 },
  [[{}]],
  null,
  -1.5,
  1e300,
  true,
  '',
  'x'.repeat(5000),
  ...ODD_TEXTS,
];

/** Anna's room with Ben, a message, a pin, a request to join, a call and a conference. Yulia has no part in any of it. */
export async function openScene() {
  const { server, knobs, anna, ben, yulia } = await startWithPeople();
  const created = { name: SECRET, users: ben.id, extLnk: '{"duration":0,"byApproveAccess":1}' };
  const roomId = (await anna.ask('POST /room/', created)).room._id;
  const roomID = `3-${roomId}`;
  const messageId = knobs.write(anna.id, roomID, SECRET)._id;
  const chatId = (await anna.chat(roomID))._id;
  await anna.emit('pinned', { chatId, state: 1 });
  await (await connect(server, 'vera')).ask(`POST /room/${roomId}/request`);
  const requestId = (await anna.ask(`GET /request/list/room/${roomId}`)).list[0]._id;
  const { confId, confInfo } = await anna.ask('POST /conference', { type: 3, target: roomId });
  await anna.emit('conference_create', { confId });
  knobs.emitAs(ben.id, 'conference_answer', { confId });
  const mediaId = knobs.openConference(SECRET).id;
  const moderator = knobs.admitToConference(mediaId, { name: 'Anna', role: 'moderator' });
  const outsider = knobs.admitToConference(knobs.openConference().id, { name: 'Yulia', role: 'moderator' });
  await Promise.all([anna.news(), yulia.news()]);

  /** By the names that addresses and schemas give them. */
  const owned = {
    ...{ roomId, roomID, chat: roomID, chatId, pinChatId: chatId, target: roomId },
    ...{ confId, conferenceId: confId, mediaId, participantId: moderator.id },
    ...{ messageId, messageID: messageId, maxMessageId: messageId, requestId, ids: requestId },
  };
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
  const isMedia = (route: Route) => route.segments[1] === ':mediaId';

  return {
    server,
    anna,
    yulia,
    known,
    ownToken: (route: Route) => (isMedia(route) ? moderator.token : anna.token),
    strangerToken: (route: Route) => (isMedia(route) ? outsider.token : yulia.token),
    aimsAtAnna: (input: unknown) => Object.values(owned).some((id) => JSON.stringify(input).includes(id)),
    everything: () => [
      // Every ten seconds, a running call is marked as such.
      ...store.tableNames().map((table) => store.all<Json>(`SELECT * FROM ${table}`).map(({ seenAt, ...row }) => row)),
      ...[mediaId, confInfo.veskoConfId].map((id) => knobs.listConferenceParticipants(id)),
    ],
    inputFor: (route: Route): Input => ({
      params: Object.fromEntries(paramsOf(route).map((name) => [name, known[name] ?? 'text'])),
      query: exampleOf(route.query, known),
      body: exampleOf(route.body, known),
    }),
    async call(route: Route, { params, query, body }: Input, token: string) {
      const text = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value));
      const escaped = (value: unknown) => new URLSearchParams({ '': text(value) }).toString().slice(1) || '%20';
      const path = route.segments.map((segment) => (isParam(segment) ? escaped(params[segment.slice(1)]) : segment));
      const search = new URLSearchParams(Object.entries(query).map(([name, value]) => [name, text(value)]));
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

export interface Input {
  params: Record<string, unknown>;
  query: Record<string, unknown>;
  body: unknown;
}

export function paramsOf(route: Route): string[] {
  return route.segments.filter(isParam).map((segment) => segment.slice(1));
}

/** The good fields with one of them spoilt, in every way. */
export function spoilt(good: unknown, names: string[]): Record<string, unknown>[] {
  return names.flatMap((name) => RUBBISH.map((value) => ({ ...(good as object), [name]: value })));
}
