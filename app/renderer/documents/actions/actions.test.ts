import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { loginUserManager, type UserRecord } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { checkAvailabilityItemInContextMenu } from '../../core/helpers';
import { ChatModel } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { type MessageDocument, MessageModel } from '../../records/messages';
import { DOCUMENT, withFile } from '../../records/messages/messages.fixture';
import { stageWithServerEachTest } from '../../testing';
import { sees } from '../../testing/signInStage';
import {
  collaborationMenuItem,
  convertMenuItem,
  copyLinkToNerloDocument,
  documentMenuRules,
  managementMenuItem,
  openNerloDocument,
} from '..';
import { suiteSettingsWith } from '../documents.fixture';

const stage = stageWithServerEachTest();
const SUITE_USER = { type: 1, provider: { providerType: 'NERLO_OMBRA' } };
const GUEST = { type: 4 };
const UNLINKED = { ...DOCUMENT, links: undefined };

beforeEach(async () => {
  await stage.signIn();
});
afterEach(() => vi.restoreAllMocks());

function offerModules(...names: string[]): void {
  const modules = ['Ombra', 'Pintel'].map((Name) => ({ Name, HasAccess: names.includes(Name) }));
  appStateManager.setNerloModules(suiteSettingsWith(modules));
}

test('each menu entry is offered to those who can use it', () => {
  function offered(record: object, { user = SUITE_USER as object, room = {}, enabled = 1, modules = ['Ombra'] } = {}) {
    loginUserManager.setUser({ _id: 'anna', ...user });
    appStateManager.setNerloDocuments({ name: 'nerlo-documents', enabled });
    offerModules(...modules);
    const [message, chat] = [new MessageModel(record), new ChatModel(groupEntry('Team', {}, room))];
    const rules: Record<string, boolean> = documentMenuRules(message, chat);
    const entries = [convertMenuItem(message, chat), ...managementMenuItem(message).submenu];
    const items = checkAvailabilityItemInContextMenu(entries, (option) => rules[option]) || [];
    return items.map(({ option }) => option.replace(/^document-|-to-document$/, '')).join(' ');
  }
  const [shared, unlinked] = [DOCUMENT, UNLINKED].map((nerloDocument) => ({ type: 7, nerloDocument })) as [
    object,
    object,
  ];
  const file = withFile('application/pdf');
  const cases = [
    [offered(unlinked), 'open-in-ombra open copy'],
    [offered(shared, { room: { safeChat: 1 } }), 'open-in-ombra open'],
    [offered(shared, { modules: [] }), 'open copy'],
    [offered(shared, { user: GUEST }), 'open copy'],
    [offered(unlinked, { user: GUEST }), ''],
    [offered(shared, { enabled: 0 }), ''],
    [offered({ ...shared, isFailed: true }), ''],
    [offered(file), 'transform'],
    [offered(withFile('image/png')), ''],
    [offered(file, { room: { readOnly: 1 } }), ''],
    [offered(file, { user: { type: 1 } }), ''],
  ];
  expect(cases.map(([actual]) => actual)).toEqual(cases.map(([, expected]) => expected));

  const offersScheme = (modules: string[], conferenceId?: string) => {
    offerModules(...modules);
    const { submenu } = collaborationMenuItem(new ChatModel(), conferenceId);
    return submenu?.some(({ option }) => option === 'document-scheme-create');
  };
  expect([offersScheme(['Ombra']), offersScheme(['Ombra', 'Pintel']), offersScheme([], 'call')]).toEqual([
    false,
    true,
    true,
  ]);
});

test.each<[string, Partial<UserRecord>, MessageDocument, string]>([
  ['a guest', GUEST, DOCUMENT, 'uid=read-link'],
  ['a member without a read link', SUITE_USER, UNLINKED, 'id=7'],
])('%s gets the window without a question', async (_, user, record, query) => {
  loginUserManager.updateUser(user);
  openNerloDocument(record);
  const options = { url: `${stage.server.address}/api/document/view/redirect?${query}`, title: record.name };
  await expect
    .poll(() => stage.host.rpcCalls)
    .toMatchObject([{ path: 'windowManagement.createDocumentWindow', input: { options } }]);
});

test('without a read link a guest opens nothing, and nothing is asked for a copy', async () => {
  loginUserManager.updateUser(GUEST);
  openNerloDocument(UNLINKED);
  await sees('The document could not be opened');
  await copyLinkToNerloDocument(UNLINKED);
  await sees('The link to the document could not be copied');
  expect([stage.host.rpcCalls, await stage.server.requests('/view/url')]).toEqual([[], []]);
});

test("the server's address is copied, and a clipboard that refuses is reported", async () => {
  const { knobs, accounts, roomId } = stage.server;
  const record = (await knobs.shareDocument(accounts[1].id, `3-${roomId}`, 'Plan.xlsx')) as MessageDocument;
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Refused'));
  await copyLinkToNerloDocument(record);
  expect(write).toHaveBeenCalledWith(expect.stringContaining(`/doc.html?uid=${record.links?.[0]?.id}`));
  await sees('The link to the document could not be copied');
});
