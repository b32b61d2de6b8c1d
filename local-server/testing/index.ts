import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { type LocalServer, type LocalServerOptions, startLocalServer } from '..';
import { Client } from './Client';

export { Client, type Json } from './Client';

export async function startForTest(options?: LocalServerOptions): Promise<LocalServer> {
  const server = await startLocalServer(options);
  onTestFinished(() => server.close());
  return server;
}

/** A place for a server's folder, and for what it sets aside beside that. */
export function folderForTest(): string {
  const parent = mkdtempSync(join(tmpdir(), 'local-server-'));
  onTestFinished(() => rmSync(parent, { recursive: true }));
  return join(parent, 'server');
}

export function connect(server: LocalServer, login: string): Promise<Client> {
  const id = server.accounts.find((account) => account.login === login)?.id ?? login;
  return new Client(server.address, id, server.issueSession(id).newToken).logIn();
}

export async function connectGuest(server: LocalServer, link: string): Promise<Client> {
  const answer = await fetch(`${server.address}/api/v2/signin/link/${link}`, {
    method: 'POST',
    body: '{"name":"Gus"}',
  });
  const { user, newToken } = (await answer.json()).data;
  return new Client(server.address, user._id, newToken).logIn();
}

/** Anna and Ben are in the room, which Anna administers; Yulia is not. */
export async function startWithPeople() {
  const server = await startForTest();
  const [anna, ben, yulia] = await Promise.all([
    connect(server, 'anna'),
    connect(server, 'benjamin'),
    connect(server, 'yulia'),
  ]);
  const { knobs, roomId } = server;
  return { server, knobs, anna, ben, yulia, roomId, room: `3-${roomId}`, pair: `1-${anna.id}-${ben.id}` };
}
