/*
 * Sends an emoji, a sticker and a place from Anna to Ben and checks each on his side. Along the
 * way it makes sure that the emoji font is fetched only when an emoji is needed, and that the page
 * draws real emojis in colour but plain digits and signs as text. The font check must come before
 * the first emoji, because a font once loaded stays loaded.
 */
import { expect, type RunningApp, test } from '../support';
import { openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { refusePosition } from '../support/refusePosition';
import { messageField, send, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

/** Those of the texts that the page's fonts draw in more than the colour of the text. */
function findColoured({ page }: RunningApp, texts: string[]): Promise<string[]> {
  return page.evaluate((texts) => {
    const isColoured = (text: string) => {
      const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true });
      if (!context) return false;
      context.font = `20px ${getComputedStyle(document.body).fontFamily}`;
      context.fillText(text, 10, 30);
      const { data } = context.getImageData(0, 0, 60, 40);
      // The data holds red, green, blue and alpha in turn, so index 1 of each four is green and
      // the one before it is red. Text drawn in the default black has both at 0. A pixel such as
      // 255, 200, 0 has them unequal and marks the glyph as coloured.
      return data.some((value, index) => index % 4 === 1 && value !== data[index - 1]);
    };
    return texts.filter(isColoured);
  }, texts);
}

test('an emoji, a sticker and a place reach the other side, who reacts', async ({ anna, ben, server }) => {
  const [{ id: annaId }, { id: benId }] = server.accounts;
  server.knobs.write(benId, annaId, 'Where are you?');
  await Promise.all([openChat(anna, 'Ben Okafor'), openChat(ben, 'Anna Lindgren')]);
  const button = (name: string) => anna.page.getByRole('button', { name, exact: true });
  // A font that is still loading counts as well, since the question is whether the page has asked
  // for it.
  const hasEmojiFont = () =>
    anna.page.evaluate(() =>
      [...document.fonts].some(({ family, status }) => /Emoji/.test(family) && status !== 'unloaded'),
    );
  expect(await hasEmojiFont()).toBe(false);

  await type(anna, 'Nearly there ');
  await button('Emoji and stickers').hover();
  await button('👍').click();
  expect(await messageField(anna).textContent()).toContain('👍');
  expect(await hasEmojiFont()).toBe(true);
  // A digit and a sign are emojis only together with the signs behind them.
  expect(await findColoured(anna, ['👍', '1️⃣', '#️⃣', '1', '#'])).toEqual(['👍', '1️⃣', '#️⃣']);
  await anna.page.getByRole('tab', { name: 'Stickers' }).click();
  await button('Sticker 1').first().click();
  // The sticker goes off with the click alone. The text typed before it stays in the field until
  // it is sent.
  await historyOf(ben).locator('img[src$="/stickers/Sunny/glad"]').waitFor();
  await send(anna);

  await messageRow(ben, 'Nearly there 👍').getByText('Nearly there').click({ button: 'right' });
  await ben.page.getByRole('button', { name: '🔥', exact: true }).click();
  // Anna joins Ben's reaction by clicking it, which raises the count to 2. For Ben it must still
  // look pressed, as his own is part of it.
  await button('🔥 1').click();
  await ben.page.getByRole('button', { name: '🔥 2', pressed: true }).waitFor();

  // Both are arranged before the picker opens, so that it meets them from the start.
  await refusePosition(anna);
  server.knobs.hold('/jsonp');
  await anna.page.locator('.js-message-attachment').click();
  await anna.page.getByRole('menuitem', { name: 'Location' }).click();
  const picker = anna.page.getByRole('dialog').filter({ hasText: 'Westmoor, Larkfield' });
  await picker.getByRole('button', { name: 'Send' }).click();
  const place = messageRow(ben, 'Westmoor, Larkfield');
  // The link must carry the coordinates, not just the address as text.
  expect(await place.getByRole('link').first().getAttribute('href')).toContain('q=loc:55.753595,37.621031');
});
