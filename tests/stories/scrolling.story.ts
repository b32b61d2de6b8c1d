/*
 * Two stories check how the history moves and how it is painted, each in a chat that the server is
 * given before Anna signs in. The first sends real wheel events under a resting pointer and
 * measures positions on the page. The second decodes screenshots and compares single pixels.
 * Values are polled or compared with `expect`, while `sight` retries assertions about locators for
 * up to PATIENCE_MS.
 */
import { expect as expectSight } from 'playwright/test';
import { PNG } from 'pngjs';
import { expect, test } from '../support';
import { openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { PATIENCE_MS } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

test('the wheel turns the history with the pointer on the button that leads to the latest messages', async ({
  server,
  launch,
}) => {
  server.knobs.addLongChat(300);
  const anna = await (await launch()).signIn(server.accounts[0]);
  await openChat(anna, '300 messages');
  await messageRow(anna, /./).last().hover();
  await anna.page.mouse.wheel(0, -600);
  const wayDown = anna.button(/^Go to the latest messages/);
  await wayDown.click();
  await sight(wayDown).toBeHidden();

  // The button goes a little before the history has arrived.
  const wayLeft = () => historyOf(anna).evaluate((list) => list.scrollHeight - list.clientHeight - list.scrollTop);
  await expect.poll(wayLeft).toBeLessThan(2);

  // The pointer stays where it is, and the button comes back beneath it.
  const placeOfLast = async () => (await messageRow(anna, /./).last().boundingBox())?.y ?? 0;
  // A notch must move the last row down by more than 50 pixels before the next is sent, so one
  // that the button swallows fails by itself and is not made good by its neighbours.
  for (let notch = 0; notch < 6; notch++) {
    const before = await placeOfLast();
    await anna.page.mouse.wheel(0, -100);
    await expect.poll(placeOfLast).toBeGreaterThan(before + 50);
  }
  await sight(wayDown).toBeVisible();
});

test('the tint of a selected message reaches both edges of the chat', async ({ server, launch }) => {
  server.knobs.addLongChat(5);
  const anna = await (await launch()).signIn(server.accounts[0]);
  await openChat(anna, '5 messages');
  const [chat, row] = [anna.page.locator('.dialog-chat-wrapper'), messageRow(anna, /./).nth(2)];
  const [area, place] = [await chat.boundingBox(), await row.boundingBox()];
  const edges = async () => {
    const { data, width } = PNG.sync.read(await chat.screenshot());
    const y = Math.round((place?.y ?? 0) - (area?.y ?? 0)) + 4;
    // A pixel is four bytes, so one 32-bit read compares its channels together.
    return [0, width - 1].map((x) => data.readUInt32BE((y * width + x) * 4));
  };
  const [left, right] = await edges();
  await row.click({ position: { x: 2, y: 8 } });
  await anna.sees('Selected 1 message');
  const tinted = await edges();
  // Compared apart, so that a failure tells which edge kept its colour.
  expect([tinted[0] === left, tinted[1] === right]).toEqual([false, false]);

  // The list cannot paint beneath its scroll bar: another element does. A row hardly ever begins at a whole pixel.
  await anna.page.addStyleTag({ content: '.dialog-chat__days { position: relative; top: 0.4px }' });
  const { data, width, height } = PNG.sync.read(await chat.screenshot());
  const blue = (x: number, y: number) => data[(y * width + x) * 4 + 2] ?? 0;
  const stepsAt = (x: number) =>
    Array.from({ length: height - 1 }, (_, y) => y).filter((y) => Math.abs(blue(x, y) - blue(x, y + 1)) > 3);
  // One tinted row makes a step at its top and one at its bottom. Equal lists mean that both edges
  // begin and end on the same lines, even at a broken pixel offset.
  expect(stepsAt(0)).toHaveLength(2);
  expect(stepsAt(0)).toEqual(stepsAt(width - 1));
});
