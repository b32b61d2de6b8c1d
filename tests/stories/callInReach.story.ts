import { expect as expectSight, type Locator } from 'playwright/test';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { reactToCall, seesPicture } from '../support/calls';
import { openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import { PATIENCE_MS } from '../support/RunningApp';
import type { Launch } from '../support/World';
import { beginWithMessage, messageField, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const callWindow = (app: RunningApp) => app.page.locator('.conference-modal');
const docked = (app: RunningApp) => app.page.locator('#conference-modal-mode > .conference-modal');
const small = (app: RunningApp) => app.page.locator('#conference-small-mode > .conference-modal');
const tool = (app: RunningApp, name: string) => callWindow(app).getByRole('button', { name, exact: true });

/** Anna, with Ben's chat open. */
async function startWithBen(launch: Launch, server: LocalServer) {
  const [annas, bens] = server.accounts;
  server.knobs.openSuiteTo(annas.id);
  server.knobs.write(bens.id, annas.id, 'The plan is ready');
  const anna = await (await launch()).signIn(annas);
  await anna.page.setViewportSize({ width: 1400, height: 800 });
  await openChat(anna, bens.name);
  return { anna, annas, bens };
}

async function muteAndUnmute(app: RunningApp): Promise<void> {
  await tool(app, 'Turn off microphone').click();
  await tool(app, 'Turn on microphone').click();
  await tool(app, 'Turn off microphone').waitFor();
}

async function writesOn(field: Locator, text: string): Promise<void> {
  const before = await field.inputValue();
  await field.page().keyboard.type(text);
  await sight(field).toHaveValue(before + text);
}

test('whatever lies over a call, its tools take a click, and nothing that was typed is lost', async ({
  launch,
  server,
}) => {
  const { anna, annas, bens } = await startWithBen(launch, server);
  const { page } = anna;

  // Answered while a form is open, and left by the keyboard.
  await anna.button('new').click();
  const name = page.locator('.group-modal').getByRole('textbox', { name: 'group name' });
  await name.fill('Launch');
  server.knobs.ringAs(bens.id, annas.id);
  await reactToCall(anna, 'Answer');
  await seesPicture(anna);
  for (const width of [800, 1400]) {
    await page.setViewportSize({ width, height: 800 });
    await muteAndUnmute(anna);
    await writesOn(name, '!');
  }
  const isReached = () => tool(anna, 'Hang up').evaluate((button) => button === document.activeElement);
  for (let stop = 0; stop < 30 && !(await isReached()); stop++) await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await sight(callWindow(anna)).toBeHidden();
  await sight(name).toHaveValue('Launch!!');
  await page.locator('.group-modal').getByRole('button', { name: 'Cancel' }).click();

  // Docked beside the chat: with the user's menu open, under a question, and while the target of a forward is picked.
  await openInfoPanel(anna);
  server.knobs.ringAs(bens.id, annas.id);
  await reactToCall(anna, 'Answer');
  await seesPicture(anna);
  await anna.button(annas.name).click();
  await muteAndUnmute(anna);
  await beginWithMessage(anna, 'The plan is ready', 'Delete');
  await sight(docked(anna)).toBeVisible();
  await muteAndUnmute(anna);
  await sight(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');
  await beginWithMessage(anna, 'The plan is ready', 'Forward');
  await muteAndUnmute(anna);
  await tool(anna, 'Minimize the call').click();
  await sight(small(anna)).toBeVisible();
  await muteAndUnmute(anna);
  // The chat's own button, beside others that rest.
  await page.locator('.heading--main').getByRole('button', { name: 'Hang up' }).click();
  await sight(callWindow(anna)).toBeHidden();
  await anna.sees('1 message will be forwarded');
  await page.keyboard.press('Escape');

  // A service covers the page and all that it shows, but for the strip: also the menu that Anna, who administers the
  // group, has at the button elsewhere.
  server.knobs.ringAs(bens.id, server.roomId);
  await reactToCall(anna, 'Answer');
  await seesPicture(anna);
  await anna.button('Ombra').click();
  const strip = page.getByRole('complementary', { name: 'Services' });
  await strip.getByRole('button', { name: 'Turn off microphone' }).click();
  await strip.getByRole('button', { name: 'Turn on microphone' }).waitFor();
  await strip.getByRole('button', { name: 'Hang up' }).click();
  await sight(callWindow(anna)).toBeHidden();
  await sight(strip.getByRole('button', { name: 'Hang up' })).toBeHidden();
});

test('a notice leads to its chat from a call on the full page; the notice of a recording lets the user write and click', async ({
  launch,
  server,
}) => {
  const { anna, bens } = await startWithBen(launch, server);
  const { page } = anna;
  const { confId } = server.knobs.ringAs(bens.id, server.roomId);
  server.knobs.addCallParticipants(confId, 2);
  await reactToCall(anna, 'Answer');
  await seesPicture(anna);
  await anna.hideWindow();
  server.knobs.write(bens.id, server.accounts[0].id, 'Are you there?');
  const notices = () => anna.inHost(({ desktop }) => desktop.notices.map(({ notice }) => notice.body));
  await expect.poll(notices, { timeout: PATIENCE_MS }).toContain('Are you there?');
  await anna.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
  await anna.lookAtWindow();
  await sight(small(anna)).toBeVisible();
  await sight(messageRow(anna, 'Are you there?')).toBeInViewport();

  await type(anna, 'Yes, ');
  server.knobs.setRecording(confId, bens.id, true);
  await page.getByRole('dialog', { name: 'Current call is being recorded' }).waitFor();
  await page.keyboard.type('I am');
  await sight(messageField(anna)).toHaveText('Yes, I am');
  await page.keyboard.press('Enter');
  await messageRow(anna, 'Yes, I am').waitFor();
  await openChat(anna, 'Weekly sync');
  await sight(callWindow(anna)).toBeVisible();
  expect(server.record.events.map(({ name }) => name)).not.toContain('conference_exit');
});
