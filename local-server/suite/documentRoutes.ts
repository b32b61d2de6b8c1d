import { readFileSync } from 'node:fs';
import { z } from 'zod';
import { writableChat } from '../chats/Chat';
import {
  checked,
  forbidden,
  found,
  Id,
  IdList,
  invalid,
  ok,
  open,
  PlainName,
  pageSize,
  signedIn,
  WholeNumber,
} from '../core';
import { findFile, placeOnDisk } from '../files/storedFiles';
import { addressOf, documentAddress, type ModuleName } from './addresses';
import { addDocument, documentRecord, editableDocument, KINDS, linkedDocument, type SuiteDocument } from './documents';

const TEXT_LIMIT_BYTES = 200_000;

const DocumentName = PlainName.min(1).max(1000);
const Kind = z.enum(Object.keys(KINDS) as (keyof typeof KINDS)[]);

export const Reference = z.object({ id: WholeNumber.optional(), uid: Id.optional() });

const MODULES: { Name: ModuleName; Icon?: string; HasAccess?: boolean }[] = [
  { Name: 'Ombra', Icon: '/icon.svg' },
  { Name: 'Cordo' },
  { Name: 'Pintel' },
  // Nothing is served there: the messenger draws its own.
  { Name: 'Calendar', Icon: '/icon.svg' },
  { Name: 'Mail', HasAccess: false },
];

/** The pages edit plain text only. Any other file begins as an empty document. */
const hasText = (mimeType: string, sizeBytes: number) => mimeType.startsWith('text/') && sizeBytes <= TEXT_LIMIT_BYTES;

export const documentRoutes = [
  signedIn('GET /api/document/settings', (call) =>
    ok({
      AppType: 'local',
      AuthType: 'local',
      IsCrypt: false,
      UserId: call.state.store.value('SELECT rowid FROM users WHERE id = ?', call.me._id),
      DocumentServer: { Url: addressOf(call, 'Ombra') },
      ModuleSettings: {
        ModuleUrls: MODULES.map(({ Name, Icon = null, HasAccess = true }) => ({
          Name,
          Title: Name,
          Url: addressOf(call, Name),
          Icon,
          HasAccess,
          ShowItem: true,
        })),
        ModulesAccess: [],
      },
      ProfileUrl: { Url: `${addressOf(call, 'Ombra')}/about` },
      WebSite: { Url: addressOf(call, 'Ombra') },
    }),
  ),

  signedIn(
    'GET /api/document/exists',
    { query: z.object({ documentName: DocumentName, type: Kind.optional() }) },
    ({ state, me, query: { documentName, type } }) => {
      const name = documentName + (type ? KINDS[type].extension : '');
      found(state.store.value('SELECT id FROM documents WHERE ownerId = ? AND name = ?', me._id, name), 'Document');
      return ok();
    },
  ),

  signedIn(
    'POST /api/document/create',
    { body: z.object({ name: DocumentName, type: Kind, chatId: Id }) },
    ({ state, me, body }) => {
      const { roomID } = writableChat(state, me, body.chatId);
      const { extension, mimeType } = KINDS[body.type];
      return ok(addDocument(state, { ownerId: me._id, roomID, name: body.name + extension, mimeType }));
    },
  ),

  signedIn(
    'POST /api/document/upload',
    { body: z.object({ file: z.unknown(), chatId: Id }) },
    async ({ state, me, body: { file, chatId } }) => {
      const { roomID } = writableChat(state, me, chatId);
      if (!(file instanceof File)) throw invalid('Invalid file');
      const name = checked(DocumentName, file.name);
      const { type: mimeType, size } = file;
      const text = hasText(mimeType, size) ? await file.text() : '';
      return ok(state.store.change(() => addDocument(state, { ownerId: me._id, roomID, name, mimeType, text })));
    },
  ),

  signedIn(
    'POST /api/document/upload/convert',
    { query: z.object({ file: z.string().min(1).max(1000), chatId: Id, fileName: DocumentName }) },
    ({ state, me, query: { file, chatId, fileName: name } }) => {
      const { roomID } = writableChat(state, me, chatId);
      const stored = found(findFile(state, `webdav/${file}`) ?? findFile(state, file), 'File');
      const [mimeType = ''] = stored.contentType.split(';');
      const text = hasText(mimeType, stored.sizeBytes) ? readFileSync(placeOnDisk(state, stored.name), 'utf8') : '';
      return ok(addDocument(state, { ownerId: me._id, roomID, name, mimeType, text }));
    },
  ),

  signedIn('GET /api/document/view/url', { query: Reference }, (call) => {
    const { state, me, query } = call;
    if (query.id) editableDocument(state, me, query.id);
    else linkedDocument(state, query.uid);
    return ok({ url: documentAddress(call, query) });
  }),

  signedIn('GET /api/document/view/location/url', { query: z.object({ id: WholeNumber }) }, (call) => {
    editableDocument(call.state, call.me, call.query.id);
    return ok({ url: `${addressOf(call, 'Ombra')}/` });
  }),

  // A view sends no token: the page finds out who is asking.
  open('GET /api/document/view/redirect', { query: Reference }, (call) => ({
    status: 302,
    body: '',
    headers: { Location: documentAddress(call, call.query) },
  })),

  signedIn(
    'GET /api/document/directory',
    { query: z.object({ directoryId: WholeNumber.default(0), page: WholeNumber.default(0), size: pageSize(20) }) },
    ({ state, me, query: { directoryId, page, size } }) => {
      found(directoryId === 0 || undefined, 'Folder');
      const own = state.store.all<SuiteDocument>('SELECT * FROM documents WHERE ownerId = ? ORDER BY name', me._id);
      const end = (page + 1) * size;
      const content = own.slice(end - size, end).map(documentRecord);
      return ok({ content, totalElements: own.length, numberOfElements: content.length, last: end >= own.length });
    },
  ),

  signedIn('DELETE /api/document', { query: z.object({ ids: IdList }) }, ({ state, me, query: { ids } }) => {
    for (const id of ids) {
      if (editableDocument(state, me, id).ownerId !== me._id) throw forbidden('Not the owner');
      state.store.run('DELETE FROM documents WHERE id = ?', id);
    }
    return ok();
  }),
];
