/*
 * Renders formatted texts in a real page and compares the resulting markup and clicks. Each test
 * gives a text and its entities to show, which cuts them into intervals with applyFormatting,
 * draws them inside an active chat and a message context, and hands back that context and the
 * paragraph. The context's two handlers are mocks, so the last test can read from them what a
 * click has led to.
 */
import { expect, test, vi } from 'vitest';
import type { TextEntity } from '../../core/helpers';
import { ActiveChat } from '../../records/chats';
import { applyFormatting, ENTITY_TYPE } from '../../records/messages';
import { stageEachTest } from '../../testing';
import { contextOfRow } from '../list/list.fixture';
import { chatWith } from '../messages.fixture';
import { MessageContext } from './MessageContext';
import { MessageFragmentEntities } from './MessageFragmentEntities';

const { MENTION, HASH_TAG, BOLD, ITALIC, UNDERLINE, STRIKE, TEXT_URL, PHONE } = ENTITY_TYPE;
const stage = stageEachTest();
const span = (type: number, offset: number, length: number, more = {}) => ({ type, offset, length, ...more });
const VERA = { userId: 'vera', userName: 'Vera' };

async function show(text: string, entities: TextEntity[]) {
  const context = { ...contextOfRow(true, true), openUserProfile: vi.fn(), onHashTagClick: vi.fn() };
  const chat = chatWith();
  stage.onClose(() => chat.release());
  stage.render(
    <ActiveChat chat={chat}>
      <MessageContext value={context}>
        <p>
          <MessageFragmentEntities intervals={applyFormatting(text, entities)} />
        </p>
      </MessageContext>
    </ActiveChat>,
  );
  const line = () => stage.page.querySelector('p') as HTMLElement;
  await expect.poll(line).not.toBeNull();
  return { context, line: line() };
}

// In the first case bold covers 0 to 3 and italic 2 to 4, so the text falls into "ab", "c", "d"
// and "e", and only "c" carries both tags. A phone entity leaves its text bare.
test.each<[string, TextEntity[], string]>([
  ['abcde', [span(BOLD, 0, 3), span(ITALIC, 2, 2)], '<b>ab</b><b><em>c</em></b><em>d</em>e'],
  ['abc', [span(STRIKE, 0, 1), span(UNDERLINE, 1, 1), span(PHONE, 2, 1)], '<s>a</s><u>b</u>c'],
  ['<i>x</i>', [], '&lt;i&gt;x&lt;/i&gt;'],
  ['see example.com', [], 'see <a href="http://example.com">example.com</a>'],
  ['here', [span(TEXT_URL, 0, 4, { url: 'https://a.org/B' })], '<a href="https://a.org/B">here</a>'],
  ['here', [span(TEXT_URL, 0, 4, { url: 'javascript:alert(1)' })], 'here'],
  ['b.org', [span(TEXT_URL, 0, 5, { url: 'a.org' }), span(BOLD, 2, 3)], '<a href="http://a.org">http://a.org/</a>'],
  ['Vera!', [span(MENTION, 0, 4, VERA), span(BOLD, 2, 3)], '<a>@Vera</a><b>!</b>'],
  ['all', [span(MENTION, 0, 3)], '<span>@All participants in the conversation</span>'],
])('%s with %j', async (text, entities, markup) => {
  const { line } = await show(text, entities);
  // Drops every attribute but href, so that class names and link targets need no place in the
  // table.
  expect(line.innerHTML.replace(/ (?!href)[\w-]+="[^"]*"/g, '')).toBe(markup);
});

test('a long text is whole', async () => {
  const text = 'мир '.repeat(5000);
  const { line } = await show(text, [span(BOLD, 0, text.length)]);
  // The text has 20000 characters. The last block stands in the paragraph without a span, so the
  // four counted here are those before it.
  expect([line.textContent, line.querySelectorAll('p > span > b').length]).toEqual([text, 4]);
});

test('a mention opens its profile, and a hashtag the search in the open chat', async () => {
  const { context, line } = await show('Vera #plan', [span(MENTION, 0, 4, VERA), span(HASH_TAG, 5, 5)]);
  for (const link of line.querySelectorAll('a')) link.click();
  // The whole list of calls is compared, so a click on the hashtag that opened a profile too would
  // fail here.
  expect(context.openUserProfile.mock.calls).toEqual([['vera']]);
  expect(context.onHashTagClick.mock.calls).toEqual([
    [true, '#plan', { chatType: 3, roomId: '3-weekly', _id: 'weekly' }],
  ]);
});
