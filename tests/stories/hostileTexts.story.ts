import { onTestFinished } from 'vitest';
import { KNOWN_PAGES } from '../../local-server/link-previews/pages';
import { expect, test } from '../support';
import { chatRow, openChat } from '../support/chats';
import { messageRow, scrollUpTo } from '../support/history';
import { mainThreadOf } from '../support/mainThread';
import { openInfoPanel } from '../support/openInfoPanel';

const GROUP = 'Weekly sync';
/** Of the page's thread, for one step. A second on an idle machine; unbounded, each text takes eight or ends the page. */
const PATIENCE_MS = 3000;

const MARKS = `a${'\u0301'.repeat(70_000)}`;
const LONG = 'AV'.repeat(50_000);

const TEXTS = {
  'marks on one letter': MARKS,
  'skin tones': '\u{1f3fb}'.repeat(35_000),
  'marks and unseen blanks': `${'\u0301'.repeat(8)}\u200b`.repeat(8000),
  'joined letters': 'ع'.repeat(90_000),
  'narrow letters': 'AV'.repeat(45_000),
  'letters of two directions': 'aא'.repeat(45_000),
  'line breaks': '\n'.repeat(90_000),
  'returns and unseen letters': '\r\u200b'.repeat(45_000),
};

const PAGE = 'https://example.com/trap';

test('no text of others keeps the page from answering: not in a chat, a notice, the details or after a restart', async ({
  anna,
  server,
}) => {
  const { knobs, state } = server;
  const [, bens, veras] = server.accounts;
  const room = `3-${server.roomId}`;
  const say = (text: string, more = {}) => knobs.writeUnchecked(bens.id, room, text, more);
  await openChat(anna, GROUP);
  let { costMsOf } = await mainThreadOf(anna.page);

  for (const [name, text] of Object.entries(TEXTS)) {
    const shown = async () => {
      say(`Here are ${name}: ${text} The end`);
      await messageRow(anna, `Here are ${name}`).getByText('The end').waitFor();
    };
    expect(await costMsOf(shown), name).toBeLessThan(PATIENCE_MS);
  }
  for (const name of ['line breaks', 'returns and unseen']) {
    expect(await messageRow(anna, name).evaluate((row) => row.clientHeight)).toBeLessThan(500);
  }

  say('', { type: 4, message: `BEGIN:VCARD\nVERSION:3.0\nFN:Card ${MARKS}\nTEL:${LONG}\nEND:VCARD` });
  await messageRow(anna, 'Card').waitFor();
  onTestFinished(() => void KNOWN_PAGES.delete(PAGE));
  KNOWN_PAGES.set(PAGE, { picture: 'badge', ogType: '', ogTitle: `Preview ${MARKS}`, ogDescription: `Page ${LONG}` });
  say(`Read ${PAGE}`);
  await messageRow(anna, 'Preview').waitFor();

  await anna.hideWindow();
  say(`Notice ${MARKS}`);
  const lastNotice = () => anna.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body);
  await expect.poll(lastNotice).toMatch(/Notice a\u0301{8} /);
  await anna.lookAtWindow();

  const ben = state.users.get(bens.id);
  const vera = state.users.get(veras.id);
  const texts = { description: `About ${MARKS}${LONG}`, mood: { type: 1, text: `Away ${MARKS}${LONG}` } };
  if (ben) state.users.save({ ...ben, ...texts, name: `Trap ${MARKS}${LONG}` });
  if (vera) state.users.save({ ...vera, name: '\u3164\u2800' });
  state.store.run("UPDATE rooms SET record = json_set(record, '$.description', ?)", texts.description);
  knobs.write(veras.id, server.accounts[0].id, 'Who am I?');
  knobs.write(bens.id, server.accounts[0].id, 'And I?');

  await anna.restart();
  await chatRow(anna, veras.login).waitFor();
  ({ costMsOf } = await mainThreadOf(anna.page));
  const opened = async () => {
    await anna.page.getByRole('listitem').filter({ hasText: 'Trap' }).filter({ hasText: 'And I?' }).click();
    await openInfoPanel(anna);
    await anna.sees('About');
  };
  expect(await costMsOf(opened), 'a person').toBeLessThan(PATIENCE_MS);
  expect(await costMsOf(() => openChat(anna, GROUP)), 'the group').toBeLessThan(PATIENCE_MS);
  await anna.sees('About');
  for (const name of ['Preview', 'Card']) await scrollUpTo(anna, name);
});
