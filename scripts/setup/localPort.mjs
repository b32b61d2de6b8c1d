import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { get } from 'node:http';
import { createServer } from 'node:net';
import { json } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';

/** Fixed, because the application remembers its server's address from one start to the next. */
export const LOCAL_SERVER_PORT = Number(process.env.NERLO_PORT ?? 47810);

/** A server that has just started, or that shares a busy machine, takes its time. Only a mute stranger costs it all. */
const ANSWER_LIMIT_MS = 20_000;

const shortDigest = (/** @type {string} */ text) => createHash('sha256').update(text).digest('hex').slice(0, 12);

/** Texts are stored enciphered, so a server that is run with another key than this copy's has data of its own. */
const folderName = process.env.NERLO_AES_PASSWORD ? `server-${shortDigest(process.env.NERLO_AES_PASSWORD)}` : 'server';

export const serverFolder = fileURLToPath(new URL(`../../.local/${folderName}`, import.meta.url));

/** Tells this copy's server from that of another one, whose messages nobody here can read. */
export const serverMark = shortDigest(serverFolder);

/** What keeps this copy from using its port, if anything does. */
export async function findPortProblem() {
  if (!(Number.isInteger(LOCAL_SERVER_PORT) && LOCAL_SERVER_PORT > 0 && LOCAL_SERVER_PORT < 65_536)) {
    return 'NERLO_PORT must be a number from 1 to 65535.';
  }
  if (await isPortFree()) return undefined;
  const owner = await findOwner();
  if (owner === serverMark) return undefined;
  const stranger = owner === undefined ? 'Another program' : 'The local server of another copy, or with another key,';
  return `${stranger} listens on port ${LOCAL_SERVER_PORT}: end it, or choose a port with NERLO_PORT.`;
}

export async function isPortFree() {
  const trial = createServer().listen(LOCAL_SERVER_PORT, '127.0.0.1');
  try {
    await once(trial, 'listening');
  } catch (error) {
    if (/** @type {NodeJS.ErrnoException} */ (error).code === 'EADDRINUSE') return false;
    throw error;
  }
  await once(trial.close(), 'close');
  return true;
}

/** The mark of the local server on the port; an empty one if it tells none, and nothing for another program. */
async function findOwner() {
  const request = get(`http://127.0.0.1:${LOCAL_SERVER_PORT}/api/system/serverinfo`, { timeout: ANSWER_LIMIT_MS });
  request.on('timeout', () => request.destroy());
  try {
    const [response] = await once(request, 'response');
    const { artifact, mark = '' } = /** @type {Record<string, unknown>} */ (await json(response));
    return artifact === 'local-server' ? String(mark) : undefined;
  } catch {
    return undefined;
  }
}
