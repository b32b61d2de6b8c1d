import { page, userEvent } from '@vitest/browser/context';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createDeferred } from '../../../shared/createDeferred';
import { offlineManager } from '../../connection/offline';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { LocalStorageKeptTexts } from '../../core/consts';
import { FileUploadHelper, unsentMessages } from '../../message-actions';
import type { MessageModel } from '../../records/messages';
import { closeAlert, hearDialogs, watchReload } from '../../testing';
import { KEYBOARD_TYPES } from '..';
import { keptAttachments, pickFile, untilExamined } from '../attachments';
import { keptEdits } from '../drafts/keptTexts';
import { unfinishedWork } from '../drafts/unfinishedWork';
import {
  button,
  canSend,
  chats,
  comesAgo,
  composerEachTest,
  edit,
  field,
  heard,
  keys,
  menuItem,
  pasteText,
  reply,
  selectText,
  startForward,
  strip,
} from '../testing/composerStage';
import { mayLeaveUnsent } from './mayLeaveUnsent';

const stage = composerEachTest();
const pending = () => stage.composer.filesForUploadCollection;
const keptWords = () => keptEdits.of(stage.group.roomID ?? '').map(({ message }) => message);
const drop = (...names: string[]) =>
  eventBus.trigger(
    APP_EVENTS.DRAG_AND_DROP,
    names.map((name) => new File(['x'], name)),
  );

async function attach(...names: string[]): Promise<void> {
  for (const name of names) {
    const count = pending().length;
    drop(name);
    expect(pending().length).toBe(count + 1);
    await untilExamined(pending().models);
  }
}

/** By file name, since uploads end in any order. */
async function sentWithFiles(count: number) {
  await expect.poll(stage.sent).toHaveLength(count);
  return Object.fromEntries(stage.sent().map((sent) => [sent.file?.file?.originalName ?? 'text', sent]));
}

test('a text leaves trimmed and enciphered, and leaves an empty composer', async () => {
  await keys('  {Enter}');
  expect([canSend(), stage.sent()]).toEqual([false, []]);
  await keys('hi ');
  selectText(0, 4);
  await keys('{Control>}b{/Control}{Enter}{Enter}');
  expect(stage.sent()).toMatchObject([{ message: 'hi', entities: [{ type: 8, offset: 0, length: 2 }] }]);
  expect(stage.emitted('sendMessage')[0].message).toMatch(/^[\da-f]{20,}$/);
  expect([field().innerHTML, canSend(), stage.emitted('sendtyping').at(-1).type]).toEqual(['', false, 0]);

  await keys('psst');
  await button('Send').click({ button: 'right' });
  await menuItem('Send without sound').click();
  expect(stage.sent()[1]).toMatchObject({ message: 'psst', entities: [], silent: 1 });
});

test('100,000 pasted letters reach the server', async () => {
  // With a face for each script, laying this out takes most of a minute.
  expect(await document.fonts.load('1em Roboto', 'слов, word')).toHaveLength(1);
  pasteText('слов '.repeat(20_000));
  await keys('{Enter}');
  await expect.poll(() => stage.group.get('lastMessage')).toMatchObject({ isSending: false, isFailed: false });
  expect(stage.group.get('lastMessage')?.message).toHaveLength(99_999);
});

test('the server takes every text that leaves; a longer one says so and stays, also as an edit', async () => {
  const longest = 'x'.repeat(349_900);
  pasteText(longest);
  await keys('{Enter}');
  await expect.poll(() => stage.group.get('lastMessage')).toMatchObject({ isSending: false, isFailed: false });
  const own = await stage.said('Mine', {}, 'anna');
  const alerts = vi.fn();
  hearDialogs(alerts);
  for (const begin of [() => {}, () => edit(own)]) {
    begin();
    alerts.mockClear();
    pasteText(`${longest}${'y'.repeat(200)}`);
    await keys('{Enter}');
    expect([alerts.mock.calls.length, Number(field().textContent?.length) > longest.length]).toEqual([1, true]);
  }
  expect(await stage.server.requests(`/message/update/${own.id}`)).toEqual([]);
  expect(stage.sent()).toHaveLength(1);
});

test('offline, a text becomes a failed copy and is no draft any more', async () => {
  const copies = heard(eventBus, APP_EVENTS.NEW_LOCAL_MESSAGE);
  await keys('later');
  stage.passSeconds(7);
  offlineManager.showStatus = true;
  onTestFinished(() => {
    offlineManager.showStatus = false;
  });
  await keys('{Enter}');
  expect([stage.sent(), copies.mock.lastCall?.[0].isFailed]).toEqual([[], true]);
  const hasDraft = () => {
    // The server may hand the draft back only now. It is taken back a moment later.
    stage.passSeconds(7);
    return stage.group.has('draftMessage');
  };
  await expect.poll(hasDraft).toBe(false);
});

test('when the cipher fails nothing is sent, and text and attachments stay', async () => {
  await attach('a', 'b');
  await keys('secret');
  vi.spyOn(crypto, 'getRandomValues').mockImplementation(() => {
    throw new Error('No entropy');
  });
  button('Send')
    .element()
    .dispatchEvent(new MouseEvent('click', { bubbles: true }));
  expect([stage.sent(), field().textContent, pending().length]).toEqual([[], 'secret', 2]);
});

test('a reply needs a text, keeps the typed one, and a sticker can be one too', async () => {
  const question = await stage.said('Lunch at <b>?');
  reply(question);
  await keys('{Enter}');
  expect([stage.sent(), strip()]).toEqual([[], 'Ben Okafor Lunch at <b>?']);
  await keys('Yes');
  stage.composer.sendStickerMessage('/stickers/a.svg');
  expect([strip(), field().textContent]).toEqual(['', 'Yes']);
  reply(question);
  await keys('{Enter}');
  expect(stage.sent()).toMatchObject([5, 1].map((type) => ({ type, senderType: 3, repliedMessageId: question.id })));

  reply(question);
  await stage.settle();
  await stage.server.knobs.emitAs(question.get('userID') ?? '', 'deleteMessage', {
    messageID: [question.id],
    delForAll: 1,
  });
  await expect.poll(strip).toBe('');
  expect(stage.emitted('draft').at(-1).draftMessage).toBeNull();
});

test('Escape closes the reply or the edit, and only then the chat', async () => {
  const closings = heard(eventBus, APP_EVENTS.CLOSE_CURRENT_DIALOG);
  const own = await stage.said('Mine', {}, 'anna');
  reply(own);
  edit(own);
  for (const mode of [KEYBOARD_TYPES.EDIT, KEYBOARD_TYPES.REPLY, KEYBOARD_TYPES.DEFAULT]) {
    expect([stage.composer.keyboardType, closings.mock.calls]).toEqual([mode, []]);
    await keys('{Escape}');
  }
  expect(closings).toHaveBeenCalledOnce();
});

test('a file that arrives during an edit takes the edited text as its caption, and the text put aside too', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  await keys('aside');
  edit(own);
  await keys('!');
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE_REVIEW, { ...own.attributes, _id: '_1', localID: '_1', type: 2 });
  expect([stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.PREVIEW, 'aside\nMine!']);
  expect(stage.emitted('draft').at(-1).draftMessage.message).toBe('aside\nMine!');
});

test('a file that arrives while an edit is on its way does not take the saved words', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  edit(own);
  await stage.server.knobs.hold(`/message/update/${own.id}`);
  await keys('!{Enter}Look');
  await attach('a');
  await stage.server.knobs.release();
  await expect.poll(() => own.getMessage()).toBe('Mine!');
  expect([stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.PREVIEW, 'Look']);
});

test('an edit ends when its message is deleted elsewhere, and only words that were written for it stay', async () => {
  for (const [typed, left] of [
    ['', 'aside'],
    ['!', 'aside\nMine!'],
  ]) {
    const own = await stage.said('Mine', {}, 'anna');
    await keys('{Control>}a{/Control}aside');
    edit(own);
    if (typed) await keys(typed);
    await stage.server.knobs.emitAs(stage.server.accounts[0].id, 'deleteMessage', {
      messageID: [own.id],
      delForAll: true,
    });
    await expect.poll(() => [stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.DEFAULT, left]);
  }
});

test.each<[string, (other: MessageModel) => unknown, string]>([
  ['a reply', reply, 'aside\nMine!'],
  ['another edit', edit, 'Other'],
  ['a forward, which does not take them along,', startForward, ''],
])('%s begun during an edit leaves the words that were written for it', async (_name, begin, inField) => {
  const [own, other] = [await stage.said('Mine', {}, 'anna'), await stage.said('Other', {}, 'anna')];
  await keys('aside');
  edit(own);
  await keys('!');
  begin(other);
  expect(field().textContent).toBe(inField);
  expect(stage.emitted('draft').at(-1).draftMessage.message).toBe('aside\nMine!');
  await keys('{Escape}');
  expect(field().textContent).toBe('aside\nMine!');

  edit(own);
  await stage.server.knobs.hold(`/message/update/${own.id}`);
  await keys('?{Enter}');
  begin(other);
  await stage.server.knobs.release();
  await expect.poll(() => own.getMessage()).toBe('Mine?');
  await keys('{Escape}');
  expect(field().textContent).toBe('aside\nMine!');
});

test('choosing the edited message again goes on with its edit', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  edit(own);
  await keys('!');
  edit(own);
  await keys('?');
  expect(field().textContent).toBe('Mine!?');
});

test.each([
  ['taken', 200, ''],
  ['refused', 500, ''],
  ['taken', 200, ' two'],
  ['refused', 500, ' two'],
])(
  'an edit that is chosen again while it is on its way goes on with its words, and is saved after it was %s (%i, "%s")',
  async (_name, status, typed) => {
    const own = await stage.said('Mine', {}, 'anna');
    const path = `/message/update/${own.id}`;
    const savedTexts = async () => (await stage.server.requests(path)).map(({ body }) => Object(body).message);
    await keys('aside');
    edit(own);
    if (status !== 200) await stage.server.knobs.answerWith({ path, status });
    await stage.server.knobs.hold(path);
    await keys(' oen{Enter}Next');
    edit(own);
    expect([strip(), field().textContent]).toEqual(['Edit message Mine', 'Mine oen']);
    await keys('{Backspace}{Backspace}ne');
    if (typed) await keys(`${typed}{Enter}`);
    expect(await savedTexts()).toEqual(['Mine oen']);
    await stage.server.knobs.release();
    await stage.settle();
    if (!typed) await keys('{Enter}');
    await expect.poll(savedTexts).toEqual(['Mine oen', `Mine one${typed}`]);
    stage.passSeconds(2);
    await expect
      .poll(() => [own.getMessage(), stage.composer.keyboardType, field().textContent, keptWords()])
      .toEqual([`Mine one${typed}`, KEYBOARD_TYPES.DEFAULT, 'aside\nNext', []]);
    expect(stage.sent()).toEqual([]);
  },
);

test.each([200, 500])(
  'two messages that are edited in turns each go on with their words, also after another chat, and are saved in turn (%i)',
  async (status) => {
    const own = await stage.said('Mine', {}, 'anna');
    const other = await stage.said('Other', {}, 'anna');
    const path = `/message/update/${own.id}`;
    const savedTexts = async () => (await stage.server.requests(path)).map(({ body }) => Object(body).message);
    if (status !== 200) await stage.server.knobs.answerWith({ path, status, times: 2 });
    for (const { id } of [own, other]) await stage.server.knobs.hold(`/message/update/${id}`);
    for (const message of [own, other]) {
      edit(message);
      await keys('!{Enter}');
    }
    stage.open(stage.direct);
    stage.open();
    edit(own);
    expect(field().textContent).toBe('Mine!');
    await keys('?{Enter}');
    expect(await savedTexts()).toEqual(['Mine!']);
    if (status !== 200) stage.passSeconds(2);
    await stage.server.knobs.release();
    await expect.poll(savedTexts).toEqual(['Mine!', 'Mine!?']);
    if (status !== 200) {
      await expect.poll(() => field().textContent).toBe('Mine!?');
      await keys('{Enter}');
    }
    await expect
      .poll(() => [own.getMessage(), other.getMessage(), stage.composer.keyboardType, field().textContent, keptWords()])
      .toEqual(['Mine!?', 'Other!', KEYBOARD_TYPES.DEFAULT, '', []]);
  },
);

test('an edit that waits for the one before it does not leave in the next session, but is open again in its own', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  await stage.server.knobs.hold(path);
  for (const typed of ['!', '?']) {
    edit(own);
    await keys(`${typed}{Enter}`);
  }
  loginUserManager.clear();
  stage.open(stage.direct);
  await stage.signIn();
  await stage.server.knobs.release();
  await stage.settle();
  const savedTexts = async () => (await stage.server.requests(path)).map(({ body }) => Object(body).message);
  expect(await savedTexts()).toEqual(['Mine!']);
  stage.open();
  expect([strip(), field().textContent]).toEqual(['Edit message Mine', 'Mine!?']);
  await keys('{Enter}');
  await expect.poll(savedTexts).toEqual(['Mine!', 'Mine!?']);
  await expect.poll(() => [strip(), keptWords()]).toEqual(['', []]);
});

test.each<[string, number, string, (message: MessageModel) => unknown, string, string]>([
  ['takes', 200, 'Next', reply, 'Mine!', 'aside\nNext'],
  ['takes', 200, '', () => keys('{Escape}'), 'Mine!', 'aside'],
  ['misses the message of', 404, 'Next', reply, 'Mine', 'Mine!\naside\nNext'],
  ['misses the message of', 404, '', () => keys('{Escape}'), 'Mine', 'Mine!\naside'],
])(
  'when the server %s an edit (%i) after "%s" and a reply or Escape, no words are lost or doubled',
  async (...given) => {
    const [, status, typed, goOn, saved, left] = given;
    const own = await stage.said('Mine', {}, 'anna');
    const path = `/message/update/${own.id}`;
    await keys('aside');
    edit(own);
    if (status !== 200) await stage.server.knobs.answerWith({ path, status });
    await stage.server.knobs.hold(path);
    await keys(`!{Enter}${typed}`);
    await goOn(own);
    await stage.server.knobs.release();
    await expect.poll(() => [own.getMessage(), field().textContent]).toEqual([saved, left]);
  },
);

test.each([
  ['takes', 200, 'Mine!', [KEYBOARD_TYPES.DEFAULT, ''], ['Thanks a lot', 'Bye']],
  ['refuses', 500, 'Mine', [KEYBOARD_TYPES.EDIT, 'Mine!'], []],
])(
  'what is written after an edit that the server %s late (%i) leaves by its own Enter, alone and behind it',
  async (...given) => {
    const [, status, saved, shown, sent] = given;
    const own = await stage.said('Mine', {}, 'anna');
    const path = `/message/update/${own.id}`;
    await keys('aside');
    edit(own);
    if (status !== 200) await stage.server.knobs.answerWith({ path, status });
    await stage.server.knobs.hold(path);
    await keys('!{Enter}{Enter}Thanks a lot{Enter}{Enter}Bye{Enter}');
    expect([stage.composer.keyboardType, field().textContent, stage.sent()]).toEqual([KEYBOARD_TYPES.EDIT, '', []]);
    if (status !== 200) stage.passSeconds(2);
    await stage.server.knobs.release();
    await expect.poll(() => [stage.composer.keyboardType, field().textContent]).toEqual(shown);
    if (status === 200) await keys('{Enter}');
    await expect.poll(() => stage.sent().map(({ message }) => message)).toEqual(sent);
    expect(own.getMessage()).toBe(saved);
    if (status === 200) return;
    document.querySelector<HTMLElement>('.js-close-edit')?.click();
    expect(field().textContent).toBe('Thanks a lot\nBye\naside');
  },
);

test.each([
  ['One', '{Enter}Two{Enter}'],
  ['One{Enter}', 'Two{Enter}'],
])(
  'behind an edit that is taken after "%s", quick messages leave alone, and what was put aside is back in the next pause',
  async (before, after) => {
    const own = await stage.said('Mine', {}, 'anna');
    await keys('aside');
    edit(own);
    await stage.server.knobs.hold(`/message/update/${own.id}`);
    await keys(`!{Enter}${before}`);
    await stage.server.knobs.release();
    await expect.poll(() => stage.composer.keyboardType).toBe(KEYBOARD_TYPES.DEFAULT);
    await keys(after);
    await expect.poll(() => stage.sent().map(({ message }) => message)).toEqual(['One', 'Two']);
    await comesAgo(-5000, () => stage.passSeconds(2));
    expect(field().textContent).toBe('aside');
    await keys('{Enter}');
    expect(stage.sent()).toHaveLength(2);
  },
);

test.each(['at once', 'late'])(
  'what was put aside for an edit that is taken %s leaves by an Enter as soon as one can have seen it again',
  async (time) => {
    const own = await stage.said('Mine', {}, 'anna');
    await keys('aside');
    edit(own);
    await stage.server.knobs.hold(`/message/update/${own.id}`);
    await keys('!{Enter}');
    await comesAgo(1000, async () => {
      if (time === 'late') stage.passSeconds(2);
      await stage.server.knobs.release();
      await expect.poll(() => stage.composer.keyboardType).toBe(KEYBOARD_TYPES.DEFAULT);
      if (time === 'at once') stage.passSeconds(2);
    });
    expect(field().textContent).toBe('aside');
    await keys('{Enter}');
    expect(stage.sent()).toMatchObject([{ message: 'aside' }]);
  },
);

test.each<[string, string, (message: MessageModel) => unknown, string]>([
  ['a reply', '', reply, 'aside'],
  ['a reply with words', 'Next', reply, 'aside\nNext'],
  ['the next message', 'Next', () => {}, 'Next'],
  ['Escape and more words', '', () => keys('{Escape}More'), 'asideMore'],
  ['an edit of another message', '', async () => edit(await stage.said('Other', {}, 'anna')), 'Other'],
])(
  'an edit that is refused after %s has begun leaves the field alone, and goes on when it is chosen again',
  async (...given) => {
    const [, typed, goOn, inField] = given;
    const own = await stage.said('Mine', {}, 'anna');
    const path = `/message/update/${own.id}`;
    const alerts = vi.fn();
    hearDialogs(alerts);
    await keys('aside');
    edit(own);
    await stage.server.knobs.answerWith({ path, status: 500 });
    await stage.server.knobs.hold(path);
    await keys(`!{Enter}${typed}`);
    await goOn(own);
    await stage.server.knobs.release();
    await expect.poll(() => alerts.mock.calls.length).toBe(1);
    expect([field().textContent, keptWords()]).toEqual([inField, ['Mine!']]);
    edit(own);
    expect([strip(), field().textContent]).toEqual(['Edit message Mine', 'Mine!']);
    await keys('{Enter}');
    await expect.poll(() => [own.getMessage(), keptWords()]).toEqual(['Mine!', []]);
  },
);

test('what is typed at once behind an edit that is refused at once does not land in the edited message', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  await keys('aside');
  edit(own);
  await stage.server.knobs.answerWith({ path, status: 500 });
  await keys('!{Enter}');
  await expect.poll(async () => (await stage.server.requests(path)).length).toBe(1);
  await stage.settle();
  await keys('Next');
  stage.passSeconds(2);
  expect([field().textContent, keptWords()]).toEqual(['Next', ['Mine!']]);
  await keys('{Enter}');
  await expect.poll(() => stage.sent().map(({ message }) => message)).toEqual(['Next']);
  stage.passSeconds(2);
  expect(field().textContent).toBe('aside');
});

test('an edit that is refused after Escape is open again, as nothing else has begun', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  await keys('aside');
  edit(own);
  await stage.server.knobs.answerWith({ path, status: 500 });
  await stage.server.knobs.hold(path);
  await keys('!{Enter}{Escape}');
  await stage.server.knobs.release();
  await expect.poll(() => [stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.EDIT, 'Mine!']);
  document.querySelector<HTMLElement>('.js-close-edit')?.click();
  expect([field().textContent, keptWords()]).toEqual(['aside', []]);
});

test('a changed edit is open again after the page has been left', async () => {
  const own = await stage.said('Mine #one', { entities: [{ type: 2, offset: 5, length: 4 }] }, 'anna');
  await keys('aside');
  edit(own);
  await keys('two');
  selectText(0, 4);
  await keys('{Control>}b{/Control}');
  const written = field().innerHTML;
  stage.passSeconds(0.5);
  const stored = localStorage.getItem(LocalStorageKeptTexts) ?? '';
  stage.open(stage.direct);
  unfinishedWork.clear();
  localStorage.setItem(LocalStorageKeptTexts, stored);

  stage.open();
  expect([strip(), field().innerHTML]).toEqual(['Edit message Mine #one', written]);
  await keys('{Enter}');
  stage.passSeconds(2);
  // The news of the change may overtake the server's answer.
  await expect
    .poll(() => [own.getMessage(), field().textContent, localStorage.getItem(LocalStorageKeptTexts)])
    .toEqual(['Mine #one two', 'aside', null]);
});

test.each(['', '{Escape}'])(
  'an edit whose answer was lost ("%s") is over with the news of the change, also after a restart',
  async (close) => {
    const own = await stage.said('Mine', {}, 'anna');
    const before = { ...own.attributes };
    const shown = () => [stage.composer.keyboardType, field().textContent];
    await keys('aside');
    edit(own);
    await stage.server.knobs.loseAnswer({ path: `/message/update/${own.id}` });
    await keys(` #one{Enter}${close}`);
    stage.passSeconds(2);
    await expect.poll(() => [own.getMessage(), ...shown()]).toEqual(['Mine #one', KEYBOARD_TYPES.DEFAULT, 'aside']);

    stage.open(stage.direct);
    keptEdits.set(stage.group.roomID ?? '', { record: before, message: 'Mine #one' });
    stage.open();
    expect(shown()).toEqual([KEYBOARD_TYPES.EDIT, 'Mine #one']);
    eventBus.trigger(APP_EVENTS.MESSAGES_FETCHED, [own.attributes]);
    expect([...shown(), keptWords()]).toEqual([KEYBOARD_TYPES.DEFAULT, 'aside', []]);
  },
);

test.each([
  ['is over when its chat is opened again', '', [KEYBOARD_TYPES.DEFAULT, '']],
  ['leaves the next message that was begun', 'Next', [KEYBOARD_TYPES.DEFAULT, 'Next']],
])('an edit that is saved after its chat was left %s', async (_name, typed, expected) => {
  const own = await stage.said('Mine', {}, 'anna');
  edit(own);
  await stage.server.knobs.hold(`/message/update/${own.id}`);
  await keys(` #one {Enter}${typed}`);
  stage.open(stage.direct);
  await stage.server.knobs.release();
  await expect.poll(() => own.getMessage()).toBe('Mine #one');
  await stage.settle();
  await expect.poll(keptWords).toEqual([]);
  stage.open();
  expect([stage.composer.keyboardType, field().textContent]).toEqual(expected);
});

test.each([
  ['ends when the server takes it', 200, '', 'Mine!', [KEYBOARD_TYPES.DEFAULT, 'aside']],
  ['leaves what was written since', 200, 'Next', 'Mine!', [KEYBOARD_TYPES.DEFAULT, 'Next']],
  ['stays open when the server refuses it', 500, '', 'Mine', [KEYBOARD_TYPES.EDIT, 'Mine!']],
])('an edit whose chat is left and opened again while it is on its way %s', async (...given) => {
  const [, status, typed, saved, shown] = given;
  const alerts = vi.fn();
  hearDialogs(alerts);
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  await keys('aside');
  edit(own);
  if (status !== 200) await stage.server.knobs.answerWith({ path, status });
  await stage.server.knobs.hold(path);
  await keys('!{Enter}');
  for (const chat of [stage.direct, stage.group, stage.direct, stage.group]) stage.open(chat);
  await keys(`{Enter}${typed}`);
  await stage.server.knobs.release();
  await expect.poll(() => [own.getMessage(), alerts.mock.calls.length]).toEqual([saved, status === 200 ? 0 : 1]);
  await expect.poll(() => [stage.composer.keyboardType, field().textContent]).toEqual(shown);
  expect(await stage.server.requests(path)).toHaveLength(1);
});

test('an edit that was closed on its way and is refused after its chat was opened again waits there', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  edit(own);
  await stage.server.knobs.answerWith({ path, status: 500 });
  await stage.server.knobs.hold(path);
  await keys('!{Enter}{Escape}');
  for (const chat of [stage.direct, stage.group]) stage.open(chat);
  await keys('Next');
  await stage.server.knobs.release();
  await expect.poll(keptWords).toEqual(['Mine!']);
  expect(field().textContent).toBe('Next');
  for (const chat of [stage.direct, stage.group]) stage.open(chat);
  expect([stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.EDIT, 'Mine!']);
});

test('an edit that is refused because its group has become a channel waits there, and not in the hidden field', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  edit(own);
  await stage.server.knobs.answerWith({ path, status: 403 });
  await stage.server.knobs.hold(path);
  await keys('!{Enter}{Escape}');
  const isReadOnly = vi.spyOn(stage.group, 'isReadOnlyChat').mockReturnValue(true);
  stage.open();
  await stage.server.knobs.release();
  await expect.poll(keptWords).toEqual(['Mine!']);
  expect(field().textContent).toBe('');
  isReadOnly.mockRestore();
  stage.open();
  expect([stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.EDIT, 'Mine!']);
});

test('an edit that was saved is over when its chat is opened again before the news of the change', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  edit(own);
  await stage.server.knobs.withholdNext('updatemessages', stage.server.accounts[0].id);
  await keys('!{Enter}');
  stage.open(stage.direct);
  await expect.poll(keptWords).toEqual([]);
  const reload = watchReload();
  pageReload.request();
  expect(reload).toHaveBeenCalledOnce();
  stage.open();
  expect([stage.composer.keyboardType, field().textContent, own.getMessage()]).toEqual([
    KEYBOARD_TYPES.DEFAULT,
    '',
    'Mine',
  ]);
});

test('an edit that is refused after its chat was left with a reply waits there', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  const path = `/message/update/${own.id}`;
  edit(own);
  await stage.server.knobs.answerWith({ path, status: 500 });
  await stage.server.knobs.hold(path);
  await keys('!{Enter}');
  reply(own);
  stage.open(stage.direct);
  await stage.server.knobs.release();
  await expect.poll(keptWords).toEqual(['Mine!']);
  stage.open();
  expect([stage.composer.keyboardType, field().textContent]).toEqual([KEYBOARD_TYPES.EDIT, 'Mine!']);
});

test('an edit of a message that is gone, which nobody has heard of, becomes text when it is sent', async () => {
  const own = await stage.said('Mine', {}, 'anna');
  await keys('aside');
  edit(own);
  await stage.server.knobs.answerWith({ path: `/message/update/${own.id}`, status: 404 });
  await keys('!{Enter}');
  stage.passSeconds(2);
  const shown = () => [stage.composer.keyboardType, field().textContent];
  await expect.poll(shown).toEqual([KEYBOARD_TYPES.DEFAULT, 'aside\nMine!']);
});

test('files and a changed edit wait for their chat to be opened again', async () => {
  await attach('a', 'b');
  await keys('Look');
  // Nobody has examined this one when the chat is left.
  drop('c');
  stage.open(stage.direct);
  expect([pending().length, field().textContent]).toEqual([0, '']);
  stage.open();
  expect([pending().length, field().textContent]).toEqual([3, 'Look']);
  await keys('{Enter}');
  expect(await sentWithFiles(4)).toMatchObject({ a: {}, b: {}, c: {} });

  for (const [isDeleted, mode, left] of [
    [false, KEYBOARD_TYPES.EDIT, 'Mine!'],
    [true, KEYBOARD_TYPES.DEFAULT, 'aside\nMine!'],
  ]) {
    const own = await stage.said('Mine', {}, 'anna');
    await keys('{Control>}a{/Control}aside');
    edit(own);
    await keys('!');
    stage.open(stage.direct);
    if (isDeleted) eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: own.id });
    stage.open();
    expect([stage.composer.keyboardType, field().textContent, canSend()]).toEqual([mode, left, true]);
    await keys('{Escape}');
  }
});

test.each([
  [
    'the deletion of their chat',
    () => eventBus.trigger(APP_EVENTS.DELETE_ROOM, { roomID: String(stage.group.roomID) }),
  ],
  ['a sign-out', () => loginUserManager.clear()],
])('files that wait in a chat do not hold the reload back after %s', async (_name, end) => {
  const reload = watchReload();
  await attach('a');
  end();
  stage.open(stage.direct);
  pageReload.request();
  stage.passSeconds(1);
  expect(reload).toHaveBeenCalledOnce();
});

test('Up edits the last text only from an empty field, and no sticker', async () => {
  const answers = [
    await stage.said('', { type: 5, message: '/a.svg' }, 'anna'),
    await stage.said('a sticker', {}, 'anna'),
  ];
  chats.reply(APP_EVENTS.LAST_MESSAGE, () => answers.shift());
  onTestFinished(() => chats.stopReplying(APP_EVENTS.LAST_MESSAGE));
  await keys(' {ArrowUp}{Control>}a{/Control}{Delete}{ArrowUp}');
  expect([strip(), answers.length]).toEqual(['', 1]);
  await keys('{ArrowUp}');
  expect([strip(), field().textContent, canSend()]).toEqual(['Edit message a sticker', 'a sticker', false]);
});

test('an edit stays open, and holds the reload back, until the server has taken it; then the typed text returns', async () => {
  const alerts = vi.fn();
  hearDialogs(alerts);
  const reload = watchReload();
  const own = await stage.said('Tpyo', { entities: [{ type: 9, offset: 0, length: 4 }] }, 'anna');
  const path = `/message/update/${own.id}`;
  await keys('aside');
  selectText(0, 1);
  await keys('{Control>}u{/Control}');
  edit(own);
  stage.passSeconds(1);
  pageReload.request();
  await stage.server.knobs.answerWith({ path, status: 500 });
  await keys('s{Enter}');
  stage.passSeconds(2);
  await expect.poll(() => alerts.mock.lastCall?.[0]).toMatchObject({ title: 'Error', message: 'Try again later' });
  expect([field().innerHTML, reload.mock.calls]).toEqual(['<em>Tpyos</em>', []]);

  closeAlert();
  await keys('{Enter}');
  stage.passSeconds(2);
  await expect.poll(() => field().innerHTML).toBe('<u>a</u>side');
  await expect.poll(() => [own.getMessage(), reload.mock.calls.length]).toEqual(['Tpyos', 1]);
  expect((await stage.server.requests(path))[1]?.body).toEqual({
    message: 'Tpyos',
    entities: [{ type: 9, offset: 0, length: 5 }],
  });
});

test('words typed while an edit is on its way become the next message, wherever they were typed', async () => {
  for (const typed of ['Next', '{Home}Next']) {
    const own = await stage.said('Mine', {}, 'anna');
    edit(own);
    await stage.server.knobs.hold(`/message/update/${own.id}`);
    await keys(`!{Enter}${typed}`);
    await stage.server.knobs.release();
    await expect.poll(() => own.getMessage()).toBe('Mine!');
    await expect
      .poll(() => [stage.composer.keyboardType, field().textContent])
      .toEqual([KEYBOARD_TYPES.DEFAULT, 'Next']);
    await keys('{Control>}a{/Control}{Delete}');
  }
});

test("a file's caption can be edited away, a text cannot", async () => {
  for (const [more, isAllowed] of [
    [{}, false],
    [{ type: 2, file: { file: { name: 'a' } } }, true],
  ] as const) {
    edit(await stage.said('Words', more, 'anna'));
    await keys('{Control>}a{/Control}{Delete}');
    expect(canSend()).toBe(isAllowed);
  }
});

test('the one attachment that is left carries the caption', async () => {
  await keys('Look');
  await attach('kept', 'removed');
  pending().remove(pending().at(1));
  await keys('{Enter}');
  expect(await sentWithFiles(1)).toMatchObject({ kept: { message: 'Look' } });
  expect([pending().length, stage.composer.keyboardType]).toEqual([0, KEYBOARD_TYPES.DEFAULT]);
});

test('a crash just after Enter costs no caption, though its file does not lie on disk as a message yet', async () => {
  await attach('plans.zip');
  vi.spyOn(FileUploadHelper, 'handleSend').mockReturnValue(true);
  vi.spyOn(FileUploadHelper, 'untilKept').mockReturnValue(new Promise(() => {}));
  await keys('The plans{Enter}');
  stage.open(stage.direct);
  loginUserManager.clear();
  await stage.signIn();
  const { drafts } = await keptAttachments.restore(stage.group.roomID ?? '');
  expect(drafts).toMatchObject([{ message: 'The plans' }]);
});

test('a text that was left beside a large file leaves with it, although Enter comes before the file is read', async () => {
  stage.open(stage.direct);
  const isRead = createDeferred();
  vi.spyOn(keptAttachments, 'restore').mockImplementationOnce(async (_, onFound) => {
    onFound?.();
    await isRead;
    return { attachments: [pickFile(new File(['x'], 'plans.zip'))], drafts: [], lost: [] };
  });
  stage.open();
  await keys('The plans{Enter}');
  expect([field().textContent, stage.sent()]).toEqual(['The plans', []]);

  isRead.resolve();
  expect(await sentWithFiles(1)).toMatchObject({ 'plans.zip': { message: 'The plans' } });
  expect([field().textContent, pending().length]).toEqual(['', 0]);
});

test('several attachments follow their text', async () => {
  await attach('a', 'b');
  await keys('Look{Enter}');
  expect(stage.sent()).toMatchObject([{ type: 1, message: 'Look' }]);
  expect(await sentWithFiles(3)).toMatchObject({ a: { message: '' }, b: { message: '' } });
});

test('of the attachments of a reply, the first carries the reply and the text', async () => {
  const question = await stage.said('Files?');
  reply(question);
  await attach('dropped');
  await expect.element(page.getByText('1 file')).toBeVisible();
  await userEvent.click(document.querySelector('.js-close-reply-media') as Element);
  await attach('a', 'b');
  await expect.element(button('Cancel all (3)')).toBeVisible();
  await keys('Here{Enter}');
  const { a, b } = await sentWithFiles(2);
  expect([a?.message, a?.repliedMessageId, b?.message, b?.repliedMessageId]).toEqual([
    'Here',
    question.id,
    '',
    undefined,
  ]);
});

/** A file on a slow disk. Answers the way to let it be read, or not. */
function dropSlowly(name: string): (canBeRead: boolean) => void {
  let answer = (_canBeRead: boolean) => {};
  const reading = new Promise<ArrayBuffer>((resolve, reject) => {
    answer = (canBeRead) => (canBeRead ? resolve(new ArrayBuffer(1)) : reject(new Error('No such file')));
  });
  const file = new File(['x'], name);
  const slicing = vi.spyOn(file, 'slice').mockReturnValue(Object.assign(new Blob(), { arrayBuffer: () => reading }));
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [file]);
  return (canBeRead) => {
    slicing.mockRestore();
    answer(canBeRead);
  };
}

test('what is sent beside a file that is still being examined leaves with it, and before whatever is sent next', async () => {
  const question = await stage.said('Files?');
  reply(question);
  const examine = dropSlowly('slow');
  drop('b');
  await keys('Here{Enter}');
  await expect.element(page.getByText(/^Will be sent as soon as \d files? (is|are) ready$/)).toBeVisible();
  expect([pending().length, field().textContent, strip(), canSend()]).toEqual([0, '', '', false]);
  await keys('{Enter}Next{Enter}Later');
  stage.open(stage.direct);
  await keys('Elsewhere{Enter}');
  expect(stage.sent()).toMatchObject([{ message: 'Elsewhere' }]);

  examine(true);
  const { slow, b } = await sentWithFiles(4);
  expect([slow?.message, slow?.repliedMessageId, b?.message]).toEqual(['Here', question.id, '']);
  expect(new Set(stage.sent().map(({ roomID }) => roomID))).toEqual(new Set([stage.direct.roomID, stage.group.roomID]));
  stage.open();
  await stage.settle();
  expect([pending().length, field().textContent]).toEqual([0, 'Later']);
});

test.each<[string, boolean, (examine: (canBeRead: boolean) => void) => unknown, string[]]>([
  ['one of its files cannot be sent', false, (examine) => examine(false), ['b']],
  ['one of its files cannot be sent after its chat was left', true, (examine) => examine(false), ['b']],
  ['the user takes it back', false, () => button('Cancel').click(), ['slow', 'b']],
])('what waits for its files is in the composer again when %s', async (_name, isLeft, end, left) => {
  reply(await stage.said('Files?'));
  const examine = dropSlowly('slow');
  drop('b');
  await keys('Here{Enter}');
  await keys('Next{Enter}');
  await keys('Later');
  if (isLeft) stage.open(stage.direct);
  await end(examine);
  if (isLeft) {
    await expect.element(page.getByText('This file type is not supported')).toBeVisible();
    stage.open();
  }
  await expect.poll(() => pending().map((each) => each.get('file')?.file?.name)).toEqual(left);
  expect([field().textContent, strip(), stage.sent()]).toEqual(['Here\nNext\nLater', 'Ben Okafor Files?', []]);
});

test('a forward that is taken back from behind a file waits until the next message has been written', async () => {
  const forwardMessages = [await stage.said('One')];
  dropSlowly('slow');
  await keys('{Enter}aside');
  chats.trigger(APP_EVENTS.MESSAGE_FORWARD_REQUEST, { forwardMessages, draftText: 'Look' });
  await keys('{Enter}Next');
  await button('Cancel').click();
  expect([strip(), field().textContent]).toEqual(['', 'Next']);
  await keys('{Escape}');
  expect([strip(), field().textContent]).toEqual(['Ben Okafor One', 'Look\naside\nNext']);
});

test('a sign-out asks about what waits for its files, too, and drops it on a yes', async () => {
  reply(await stage.said('Files?'));
  const examine = dropSlowly('slow');
  drop('b');
  await keys('Here{Enter}');
  await keys('Next{Enter}');
  const titles: unknown[] = [];
  hearDialogs(({ title, submits }) => {
    titles.push(title);
    submits?.[0]?.action?.();
  });
  expect([await mayLeaveUnsent(), await mayLeaveUnsent(), titles]).toEqual([
    true,
    true,
    ['3 messages have not been sent'],
  ]);
  examine(true);
  stage.passSeconds(1);
  expect([stage.sent(), pending().length]).toEqual([[], 0]);
});

test('a long file that changes on its way comes back with its caption, and leaves no message', async () => {
  const folder = await navigator.storage.getDirectory();
  const handle = await folder.getFileHandle('film.bin', { create: true });
  await new Blob([new Uint8Array(21 * 1024 * 1024)]).stream().pipeTo(await handle.createWritable());
  eventBus.trigger(APP_EVENTS.DRAG_AND_DROP, [await handle.getFile()]);
  await untilExamined(pending().models);
  await keys('The film');
  // It was still the same when it left.
  vi.spyOn(FileUploadHelper, 'examineAgain').mockReturnValue(undefined);
  await folder.removeEntry('film.bin');
  await keys('{Enter}');

  await expect.element(page.getByText('The file has changed since you attached it').first()).toBeVisible();
  await expect.poll(() => pending().map((each) => each.get('file')?.file?.originalName)).toEqual(['film.bin']);
  expect([field().textContent, unsentMessages.all()]).toEqual(['The film', []]);
});

test('nothing is sent while a dropped file is being fetched', async () => {
  await keys('text');
  FileUploadHelper.createModelForDragAndDrop({ fileOriginalName: 'slow.png' });
  await keys('{Enter}');
  expect([canSend(), stage.sent()]).toEqual([false, []]);
  pending().remove(pending().at(0));
  expect(canSend()).toBe(true);
});

test('a hundred attachments are the limit, however fast they come, and the alert shows once', async () => {
  const alert = page.getByText("You can't upload more than 100 files");
  drop(...Array.from({ length: 98 }, (_, index) => `file ${index}`));
  drop('a', 'b', 'c');
  await expect.element(alert).toBeVisible();
  closeAlert();
  await expect.poll(() => pending().length).toBe(100);
  drop('d');
  expect(alert.query()).toBeNull();
  await expect.element(button('Attach')).toBeDisabled();
  await button('Cancel all (100)').click();
  expect(pending().length).toBe(0);
});

test('the upload menu opens a picker for its kind of file', async () => {
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {});
  await button('Attach').click();
  await menuItem('Audio file').click();
  const picker = document.querySelector('input[type="file"]') as HTMLInputElement;
  expect([picker.accept, picker.multiple]).toEqual(['audio/*', true]);
  await userEvent.upload(picker, new File(['x'], 'picked.txt'));
  await expect.poll(() => [pending().length, picker.isConnected]).toEqual([1, false]);
});
