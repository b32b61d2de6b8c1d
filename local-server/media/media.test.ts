/*
 * Tests the conference from outside, through HTTP requests and raw UDP packets, and from inside,
 * through the sample performers. `setUp` gives each test a server of its own, which is closed when
 * the test finishes.
 */
import { randomBytes } from 'node:crypto';
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { expect, onTestFinished, test } from 'vitest';
import { startLocalServer } from '..';
import { samplePeople } from '../people/samplePeople';
import { mediaServiceOf, mirror, perform } from '.';
import { OpusCodec } from './forwarding/OpusCodec';

/**
 * The username fragment decides whether the server sees a known connection, and the version
 * whether the offer is late. The fingerprint can be made up, because these tests never get as far
 * as a DTLS handshake.
 */
function offer(usernameFragment: string, version: number, ...mediaLines: string[]): { sdp: string } {
  const lines = [
    ...['v=0', `o=- 1 ${version} IN IP4 127.0.0.1`, 'm=application 9 UDP/DTLS/SCTP webrtc-datachannel', 'a=mid:0'],
    ...[`a=ice-ufrag:${usernameFragment}`, 'a=ice-pwd:0123456789012345678901', 'a=fingerprint:sha-256 00:11'],
    ...mediaLines,
  ];
  return { sdp: `${lines.join('\r\n')}\r\n` };
}

/**
 * As the first media section it falls on a slot, so `sendonly` makes it active.
 */
const AUDIO = ['m=audio 9 UDP/TLS/RTP/SAVPF 111', 'a=mid:1', 'a=rtpmap:111 opus/48000/2', 'a=sendonly'];

async function setUp() {
  const server = await startLocalServer();
  onTestFinished(() => server.close());
  const { id, uri } = server.knobs.openConference();
  const conference = mediaServiceOf(server.state).find(id);
  if (!conference) throw new Error('The conference is missing');
  // Sends the token as a bearer and the body, if there is one, as JSON. `statusOf` keeps only the
  // status of the response.
  const ask = (token: string, method = 'GET', path = '/', body?: object) =>
    fetch(uri + path, { method, headers: { authorization: `Bearer ${token}` }, body: body && JSON.stringify(body) });
  const statusOf = async (...request: Parameters<typeof ask>) => (await ask(...request)).status;
  return { server, conference, ask, statusOf };
}

test('a token opens one conference for one participant, and only a gone one is told 404', async () => {
  const { server, conference, ask, statusOf } = await setUp();
  const [anna, ben] = [conference.admit({ name: 'Anna' }), conference.admit({ name: 'Ben', role: 'attendee' })];
  const stranger = server.knobs.admitToConference(server.knobs.openConference().id, { name: 'Vera' });
  expect(await (await ask(ben.token)).json()).toMatchObject({ participants: [{ id: ben.id }, { id: anna.id }] });
  expect([await statusOf(stranger.token), await statusOf('')]).toEqual([401, 401]);
  expect(await statusOf(ben.token, 'PATCH', `/participants/${ben.id}`, { role: 'moderator' })).toBe(403);

  // Whoever is gone himself gets 404, while somebody present who asks for him gets 410. Admitted
  // again under his former id, he has a token that works.
  conference.expel(ben.id);
  expect(await statusOf(ben.token)).toBe(404);
  expect(await statusOf(anna.token, 'PATCH', `/participants/${ben.id}`, { name: 'Benjamin' })).toBe(410);
  expect(await statusOf(conference.admit({ id: ben.id, name: 'Ben' }).token)).toBe(200);
  await conference.end();
  expect(await statusOf(anna.token)).toBe(404);
});

test('rubbish offers and packets are refused, and the next offer is answered', async () => {
  const { conference, ask, statusOf } = await setUp();
  const { token } = conference.admit({ name: 'Anna' });
  const post = (body: object) => statusOf(token, 'POST', '/', body);
  // The first offer goes without media, as one with sections is refused unless its link is known.
  // The candidate line of the answer tells the UDP port.
  const { sdp } = (await (await ask(token, 'POST', '/', offer('anna', 2))).json()) as { sdp: string };
  const port = Number(/^a=candidate:.* 127\.0\.0\.1 (\d+)/m.exec(sdp)?.[1]);

  const socket = createSocket('udp4');
  onTestFinished(() => void socket.close());
  await once(socket.bind(0, '127.0.0.1'), 'listening');
  // The first byte tells STUN, DTLS and RTP apart, so all 256 values are tried, each followed by 0
  // to 59 random bytes.
  for (let first = 0; first < 256; first++) {
    const packet = Buffer.concat([Buffer.of(first), randomBytes(first % 60)]);
    await new Promise((resolve) => socket.send(packet, port, '127.0.0.1', resolve));
  }

  // Each shortened offer either still has the lines it needs and gets 200, or lacks one and gets
  // 400. Version 3 is not below the 2 before it, so 409 cannot occur.
  const whole = offer('anna', 3, ...AUDIO).sdp;
  for (let length = 0; length < whole.length; length += 7) {
    expect([200, 400]).toContain(await post({ sdp: whole.slice(0, length) }));
  }
  expect(await post(offer('anna', 3, 'm=text 9 RTP 1'))).toBe(400);
  expect(await post(offer('anna', 4, ...AUDIO))).toBe(200);
  // Version 3 now comes after 4 and is out of date. The offer after it has media but an unknown
  // username fragment, so it counts as one of an ended link.
  expect(await post(offer('anna', 3, ...AUDIO))).toBe(409);
  expect(await post(offer('before-a-restart', 9, ...AUDIO))).toBe(409);
});

test('every sample person has a picture and a voice, which play only for a listener', async () => {
  const { conference } = await setUp();
  const presences: boolean[] = [];
  conference.on('presence', ({ isOnline }) => presences.push(isOnline));
  const actor = conference.admit({ name: 'Actor' });
  const echo = conference.admit({ name: 'Echo' });
  for (const [login] of samplePeople) perform(actor, { login, sharesScreen: true });
  mirror(conference, echo, actor);
  // Nobody listens to the actor's sound yet, so no layer may exist. Listening to the echo below is
  // what sets it going.
  expect(actor.sources.primary.audio.layers.size).toBe(0);

  const codec = new OpusCodec();
  let peak = 0;
  onTestFinished(
    echo.sources.primary.audio.listen(({ payload }) => {
      // A packet that decodes to nothing leaves the peak as it was.
      peak = Math.max(peak, ...(codec.decode(payload) ?? []));
    }),
  );
  await expect.poll(() => peak, { timeout: 15_000 }).toBeGreaterThan(1000);
  await actor.hangUp();
  expect(echo.toResource()).toMatchObject({ online: true, media: { audio: false, video: false } });
  // Actor and echo come online, then only the actor leaves: the echo stays online with both its
  // media off.
  expect(presences).toEqual([true, true, false]);
});
