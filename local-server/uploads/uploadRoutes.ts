import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { Upload } from '@tus/server';
import { type Answer, type Call, forbidden, found, perServer, type ServerState, signedIn, type User } from '../core';
import { adoptFile, findFile } from '../files/storedFiles';
import { befall, bytesOf, takeMishap } from './troubles';

const PATH = '/api/upload';
const MAX_UPLOAD_BYTES = 157_286_400;
const TUS_HEADER = /^(tus-|upload-|location$)/;
/** It goes back out as a header. */
const CONTENT_TYPE = /^[\w.+-]+\/[\w.+-]+$/;

type UploadCall = Pick<Call, 'state' | 'origin' | 'headers' | 'stream'> & { me: User };

/** Loaded at first use: most servers of a test run see no upload. */
const tusOf = perServer(async (state) => {
  const directory = join(state.filesFolder, 'uploads');
  mkdirSync(directory, { recursive: true });
  const [{ Server }, { FileStore }] = await Promise.all([import('@tus/server'), import('@tus/file-store')]);
  return new Server({
    path: PATH,
    datastore: new FileStore({ directory }),
    maxSize: MAX_UPLOAD_BYTES,
    relativeLocation: true,
    onUploadCreate: async (request, { metadata }) => ({
      metadata: { ...metadata, owner: request.headers.get('owner') },
    }),
  });
});

export const uploadRoutes = [
  signedIn(`POST ${PATH}`, (call) => askTus(call, 'POST', PATH)),
  signedIn(`HEAD ${PATH}/:id`, (call) => goOn(call, 'HEAD', call.params.id)),
  signedIn(`PATCH ${PATH}/:id`, (call) => goOn(call, 'PATCH', call.params.id)),
];

async function goOn(call: UploadCall, method: string, id: string): Promise<Answer> {
  const { state, stream, me } = call;
  const { metadata } = found(await findUpload(state, id), 'Upload');
  if (metadata?.owner !== me._id) throw forbidden('Not your upload');

  const mishap = stream && takeMishap(state, stream);
  const answer = await askTus(call, method, `${PATH}/${id}`, stream && bytesOf(state, stream, mishap?.afterBytes));
  // Also after a HEAD: the server may have stopped right behind the last byte.
  const upload = await findUpload(state, id);
  if (upload && upload.offset === upload.size && !state.isClosed) keepFile(state, upload);
  return mishap ? befall(stream, mishap) : answer;
}

async function findUpload(state: ServerState, id: string): Promise<Upload | undefined> {
  if (!/^\w+$/.test(id) || state.isClosed) return undefined;
  return (await tusOf(state)).datastore.getUpload(id).catch(() => undefined);
}

function keepFile(state: ServerState, { id, storage, metadata }: Upload): void {
  const name = `webdav/files/${id}`;
  const contentType = CONTENT_TYPE.exec(metadata?.filetype ?? '')?.[0];
  if (storage && !findFile(state, name)) state.store.change(() => adoptFile(state, name, storage.path, contentType));
}

async function askTus(call: UploadCall, method: string, path: string, bytes?: AsyncIterable<Buffer>): Promise<Answer> {
  const { state, origin, headers, me } = call;
  const given = Object.entries(headers).filter(([name]) => TUS_HEADER.test(name) || name.startsWith('content-'));
  const request = new Request(origin + path, {
    method,
    headers: { ...Object.fromEntries(given), owner: me._id },
    ...(bytes && method === 'PATCH' && { body: Readable.toWeb(Readable.from(bytes)), duplex: 'half' }),
  } as RequestInit);
  const answer = await (await tusOf(state)).handleWeb(request);
  return {
    status: answer.status,
    body: await answer.text(),
    contentType: 'text/plain',
    headers: Object.fromEntries([...answer.headers].filter(([name]) => TUS_HEADER.test(name))),
  };
}
