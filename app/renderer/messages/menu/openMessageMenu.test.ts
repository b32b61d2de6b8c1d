/*
 * Checks the message menu through the page itself: a row is shown, a contextmenu event opens its
 * menu, and entries are read and clicked in the DOM. A table covers which entries are offered for
 * different messages, chats and users. The other tests cover when the menu closes and what chosen
 * entries lead to, seen through bus events, a store, dialogs and spied calls. Cleanup is
 * registered on the stage, so a test that fails midway does not have to reach its own end.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { offlineManager } from '../../connection/offline';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CHAT_TYPES, USER_TYPES } from '../../core/consts';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { MessagePinModalStore } from '../../message-actions';
import type { ChatModel } from '../../records/chats';
import { DocumentService } from '../../records/documents';
import { MESSAGE_TYPE } from '../../records/messages';
import { DOCUMENT, FORWARDED, messageAt, withFile } from '../../records/messages/messages.fixture';
import { hearDialogs, stageEachTest } from '../../testing';
import { chatWith, OWN, Rows } from '../messages.fixture';

const stage = stageEachTest();
const FILE = withFile('application/pdf');
const LOCAL = { ...OWN, _id: '_ 0' };
const LIKED = { reactions: [{ id: 'like', type: 'emoji', emoji: '👍', count: 1, myReaction: false }] };
/**
 * Returns a function, so that a table row can describe a chat without creating it yet.
 */
const group = (room: object) => () => chatWith({}, room);
const saved = () => chatWith({ chatType: CHAT_TYPES.PERSONAL });

// Gives each test the same server version and user. The restore also covers spies that a test body
// sets later, such as the guest's user type.
beforeEach(() => {
  runServerVersion('1.11.0');
  vi.spyOn(loginUserManager, 'getUserId').mockReturnValue('anna');
  stage.onClose(() => vi.restoreAllMocks());
});

/**
 * The event bubbles, so a listener on an ancestor of the row hears it too. The view is returned
 * because tests need its model, or remove it while the menu is open.
 */
function openMenu(fields: object, chat?: ChatModel) {
  const rows = new Rows(stage.page, chat);
  stage.onClose(() => rows.clear());
  const view = rows.show(messageAt(0, fields));
  view.el.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  return view;
}

/**
 * Queries the document afresh at each call, since the menu comes and goes during a test. Without a
 * menu the list is empty.
 */
const entries = () => [...document.querySelectorAll<HTMLElement>('#context-menu-wrapper [data-option]')];
/**
 * An option that is not offered is passed over silently, so the expectations after the call have
 * to show that something was chosen.
 */
const choose = (option: string) =>
  entries()
    .find(({ dataset }) => dataset.option === option)
    ?.click();

/** "+" stands for the reaction picker. */
function offered(): string {
  // Entries keep their order in the document, so the expected strings check the order as well.
  // With no menu open the result is an empty string, which other tests use as the sign of a closed
  // menu.
  const picker = document.querySelector('.js-context-menu-subview') ? ['+'] : [];
  return [...picker, ...entries().map(({ dataset }) => dataset.option)].join(' ');
}

// The third column is a function because the table is built before beforeEach has run. For the
// upload at 40, isUploading is true, so isSettled and all that rests on it are false; delete
// remains, as it asks only whether the user can write.
test.each<[string, object, (() => ChatModel) | undefined, string]>([
  ['another’s text', {}, undefined, '+ archive reply forward pin copy select delete'],
  ['a text with reactions', LIKED, undefined, '+ archive reply forward pin copy select delete detail'],
  [
    'an own file',
    { ...OWN, ...FILE },
    undefined,
    '+ archive reply forward pin copy edit download select delete detail',
  ],
  ['an own forward', { ...OWN, ...FORWARDED }, undefined, '+ archive reply forward pin copy select delete detail'],
  ['a pinned text', { pinnedForAll: 1 }, undefined, '+ archive reply forward unpin copy select delete'],
  ['a sticker', { type: MESSAGE_TYPE.STICKER }, undefined, '+ archive reply forward copy select delete'],
  ['a document', { type: 7, nerloDocument: DOCUMENT }, undefined, '+ reply pin copy select delete'],
  ['an unknown kind', { type: 99 }, undefined, '+ select delete'],
  ['a waiting text', { ...LOCAL, isSending: true }, undefined, 'copy delete'],
  ['a failed text', { ...LOCAL, isFailed: true }, undefined, 'repeat delete'],
  ['an upload', { ...LOCAL, ...FILE, isFileUploading: true, fileUploadProgress: 40 }, undefined, 'delete'],
  ['a file in a safe chat', FILE, group({ safeChat: 1, allowReactions: 0 }), 'reply pin select delete'],
  ['a channel’s text, for a reader', {}, group({ readOnly: 1 }), '+ archive forward copy select'],
  [
    'a channel’s text, for its author',
    OWN,
    group({ readOnly: 1, userStatus: 2 }),
    '+ archive reply forward pin copy edit select delete',
  ],
  [
    'a saved copy',
    { ...OWN, ...FORWARDED, forwardRoomID: '3-other' },
    saved,
    '+ go-to-message reply forward pin copy select delete',
  ],
])('the menu of %s', (_name, fields, chat, options) => {
  openMenu(fields, chat?.());
  expect(offered()).toBe(options);
});

// The same chat object is given to the rows and changed afterwards, so the change reaches a menu
// that is already open. The first expectation proves that it was open, without which the empty
// result would say nothing.
test('an open menu closes when its chat turns safe', () => {
  const chat = group({})();
  openMenu(FILE, chat);
  expect(offered()).toContain('download');
  chat.handleModelChange({ roomID: String(chat.roomID), safeChat: 1 });
  expect(offered()).toBe('');
});

// Reads the menu twice in one test. Both strings cover the whole document, so entries left over
// from the first menu would make the second comparison fail.
test('a guest neither pins nor saves, and an old server has no pins and no reactions', () => {
  runServerVersion('1.10.2');
  openMenu({});
  expect(offered()).toBe('archive reply forward copy select delete');

  runServerVersion('1.11.0');
  // Set after the first menu, which is thus opened without the guest type. For a guest the rules
  // drop archive and pin, while the reaction picker stays.
  vi.spyOn(loginUserManager, 'getUserType').mockReturnValue(USER_TYPES.EXTERNAL);
  openMenu({});
  expect(offered()).toBe('+ reply forward copy select delete');
});

// Both halves end with an empty string, but for different reasons: first a selected message, then
// a row that is gone.
test('no menu opens while a message is selected, and one that is open goes with its row', () => {
  const view = openMenu({});
  choose('select');
  view.el.dispatchEvent(new MouseEvent('contextmenu'));
  expect(offered()).toBe('');

  // `offered` searches the whole document, not the row, so an empty result means that the menu
  // went too and not merely its row.
  openMenu({}).remove();
  expect(offered()).toBe('');
});

test('the reading details cannot be chosen until somebody has read', () => {
  // Relies on detail being the last entry of an own message's menu. A lookup that finds nothing
  // also gives false, so the true expected for a count of 0 is what proves that the right entry is
  // examined.
  const isDisabled = (seenByCount: number) => {
    openMenu({ ...OWN, seenByCount });
    return Boolean(entries().at(-1)?.querySelector('[aria-disabled="true"]'));
  };
  expect([isDisabled(0), isDisabled(1)]).toEqual([true, false]);
});

// All three use an own message, since edit is offered for nothing else.
test.each([
  ['reply', APP_EVENTS.REPLY_MESSAGE],
  ['edit', APP_EVENTS.EDIT_MESSAGE],
  ['archive', APP_EVENTS.MESSAGE_SEND_PERSONAL_CHAT],
])('"%s" hands the message on', (option, event) => {
  const { model } = openMenu(OWN);
  const given: unknown[] = [];
  // Some events carry a list under `models` and others the model itself; both are brought to one
  // flat list. Comparing it with a single model also shows that the event came once. The listener
  // is added before the click so as not to miss an event sent at once.
  eventBus.on(event, (payload) => given.push(...('models' in payload ? payload.models : [payload])));
  choose(option);
  expect(given).toEqual([model]);
});

// Choosing pin is checked by the message that the modal's store then holds, its id and creation
// time, not by a pinned state.
test('"pin" opens its question, and "download" asks for the file under its own name', () => {
  const { model } = openMenu({});
  choose('pin');
  expect(MessagePinModalStore.getState().message).toEqual({ id: model.id, created: model.get('created') });

  // Stubbed on the anchor prototype, so the link's click is recorded without starting a download.
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue();
  openMenu(withFile('text/plain', {}, { originalName: 'A #1.txt' }));
  choose('download');
  // `contexts` holds the anchor on which click was called, and an anchor turned into a string
  // gives its href. In the file name the space becomes %20 and the # becomes %23.
  expect(String(click.mock.contexts[0])).toBe('http://127.0.0.1:9/api/v2/file/webdav/files/a##isfile##A%20%231.txt');
});

test('a document opens by its id or, by choice, through its read link; that link can be copied', async () => {
  appStateManager.setNerloDocuments({ name: 'nerlo-documents', enabled: 1 });
  vi.spyOn(loginUserManager, 'getUserType').mockReturnValue(USER_TYPES.DEFAULT);
  const addressOf = vi.spyOn(DocumentService, 'getDocumentUrlForRedirect').mockReturnValue(undefined);
  const press = (selector: string) => document.querySelector<HTMLElement>(selector)?.click();
  // The document entries lie in a submenu of the last entry. The bubbling mousemove opens it, and
  // `choose` then queries again and so finds what has appeared.
  const chooseBelow = (option: string) => {
    entries()
      .at(-1)
      ?.dispatchEvent(new MouseEvent('mousemove', { bubbles: true }));
    choose(option);
  };

  // Goes through the dialog twice. Submitting at once asks for the address by id; opening it again
  // and clicking the input before submitting asks by the read link. The expectation compares all
  // calls together, so their order and number count too.
  openMenu({ type: 7, nerloDocument: DOCUMENT });
  chooseBelow('document-open');
  press('.js-submit-btn');
  press('.js-open-nerloDocument');
  press('.popup input');
  press('.js-submit-btn');
  await expect.poll(() => addressOf.mock.calls).toEqual([[{ id: 7 }], [{ uid: 'read-link' }]]);

  vi.spyOn(DocumentService, 'getDocumentUrl').mockResolvedValue({ url: 'https://example.com/budget' });
  // The clipboard is stubbed, so nothing is really written. The address comes from a promise,
  // hence the polling below instead of a direct comparison.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  openMenu({ type: 7, nerloDocument: DOCUMENT });
  chooseBelow('document-copy');
  await expect.poll(() => write.mock.calls).toEqual([['https://example.com/budget']]);
});

test('offline, only a failed message can be deleted', () => {
  const titles: string[] = [];
  hearDialogs(({ title = '' }) => titles.push(title));
  offlineManager.handleOffline();
  // Registered right after going offline, so the connection is back for later tests even if an
  // expectation here fails.
  stage.onClose(() => offlineManager.handleOnline());
  // The two passes add one title each: the sent message gives the error, and the failed one gives
  // the question that comes before deleting.
  for (const fields of [OWN, { ...LOCAL, isFailed: true }]) {
    openMenu(fields);
    choose('delete');
  }
  expect(titles).toEqual(['API error', 'Are you sure you want to delete this message?']);
});
