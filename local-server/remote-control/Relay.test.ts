/*
 * Runs the relay on a real local server with four sockets: Anna asks for control, Ben is asked,
 * Vera comes third and a stranger has a bad token. Each step waits for what a seat must hear
 * before the next one starts, since the sockets deliver independently of each other.
 */
import { io } from 'socket.io-client';
import { expect, onTestFinished, test } from 'vitest';
import { startLocalServer } from '..';

test('the relay passes input only from the asker, after consent, and lets no third one or stranger in', async () => {
  const server = await startLocalServer();
  onTestFinished(() => server.close());
  const seat = async (token: string) => {
    const socket = io(`${server.address}/remote`, {
      path: '/socket.io.remote',
      transports: ['websocket'],
      forceNew: true,
    });
    onTestFinished(() => void socket.close());
    const heard: unknown[][] = [];
    socket.onAny((...event) => heard.push(event));
    // Leaves out the first event, the answer to AUTH, and compares all the rest, so an event that
    // should not have been passed on makes the check fail too.
    const hears = (...events: unknown[][]) => expect.poll(() => heard.slice(1), { timeout: 10_000 }).toEqual(events);
    // Any first event settles this, a refusal as well, so the stranger also gets a seat here.
    await new Promise((resolve) => socket.onAny(resolve).emit('AUTH', token, null));
    return { socket, heard, hears };
  };
  const [annaId, benId, veraId] = [server.accounts[0].id, server.accounts[1].id, server.accounts[2].id];
  const signedIn = (id: string) => seat(server.issueSession(id).newToken);
  const [anna, ben, vera, stranger] = [
    await signedIn(annaId),
    await signedIn(benId),
    await signedIn(veraId),
    await seat('x'),
  ];
  const asked = ['CONTROL_REQUEST', { masterClientId: annaId }];
  const busy = ['ERROR_MESSAGE', { message: 'Client busy!' }];

  stranger.socket.emit('CONTROL_REQUEST', { slaveClientId: benId });
  // Only the last of these is answered, with one "busy". Anna cannot accept her own request, and
  // her command comes before Ben's consent.
  anna.socket
    .emit('CONTROL_REQUEST', { slaveClientId: benId })
    .emit('CONTROL_RESPONSE', { accepted: true })
    .emit('CONTROL_COMMAND', { command: 'too early' })
    .emit('CONTROL_REQUEST', { slaveClientId: veraId });
  await anna.hears(busy);
  vera.socket.emit('CONTROL_REQUEST', { slaveClientId: benId });
  await vera.hears(busy);

  // Ben's command must not arrive: Anna hears just the consent after it.
  ben.socket.emit('CONTROL_RESPONSE', { accepted: true }).emit('CONTROL_COMMAND', { command: 'the wrong way' });
  await anna.hears(busy, ['CONTROL_RESPONSE', { accepted: true }]);
  anna.socket.emit('CONTROL_COMMAND', { command: 'in time' });
  const command = ['CONTROL_COMMAND', { command: 'in time' }];
  await ben.hears(asked, command);

  anna.socket.close();
  await ben.hears(asked, command, ['PAIR_DISCONNECTED']);
  // The stranger's request brought no answer at all, only the refused token did.
  expect(stranger.heard).toEqual([['ERROR_MESSAGE', { message: expect.stringContaining('401') }]]);
});
