import { expect as expectSight } from 'playwright/test';
import { onTestFinished } from 'vitest';
import type { LocalServer } from '../../local-server';
import { expect, type RunningApp, test } from '../support';
import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import { historyOf, messageRow } from '../support/history';
import { openSettings } from '../support/openSettings';
import { PATIENCE_MS } from '../support/RunningApp';
import { startSampleSuite } from '../support/sampleSuite';
import { messageField, send } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const lastNotice = (app: RunningApp) => app.inHost(({ desktop }) => desktop.notices.at(-1)?.notice.body);

async function openViewer(app: RunningApp, name: 'Photo' | 'Video'): Promise<void> {
  const link = historyOf(app).getByRole('link', { name: new RegExp(`^${name}`) });
  await link.click();
  await app.page.getByRole('dialog', { name, exact: true }).waitFor();
}

const COVERS: Record<string, (app: RunningApp, server: LocalServer) => Promise<unknown>> = {
  'a photo': (app) => openViewer(app, 'Photo'),
  'a video': (app) => openViewer(app, 'Video'),
  'the pinned messages': async (app) => {
    await app.button('All pinned messages').click();
    await app.page.locator('.pinned-drawer').getByText('2 pinned messages').waitFor();
  },
  'the settings': (app) => openSettings(app, 'Interface'),
  'a service': async (app) => {
    const suite = await startSampleSuite(app);
    onTestFinished(suite.close);
    await suite.choose('Ombra');
    await app.page.locator('.app-content[inert]').waitFor({ state: 'attached' });
  },
  'a call': async (app, { accounts, knobs, roomId }) => {
    knobs.ringAs(accounts[2].id, roomId);
    await reactToCall(app, 'Answer');
    await app.page.locator('#conference-full-mode > .conference-modal').waitFor();
  },
};

test('whatever lies over a chat: nothing there counts as read, a notice comes, and a click on it leads to the message', async ({
  launch,
  server,
}) => {
  const { accounts, knobs } = server;
  const [annas, bens] = accounts;
  knobs.openSuiteTo(annas.id);
  const { roomID, _id } = knobs.write(bens.id, annas.id, 'Good morning');
  knobs.pin(bens.id, [_id, knobs.write(bens.id, annas.id, 'The plan is ready')._id]);
  knobs.sendSample(bens.id, roomID, 'video', 'a.webm');
  const photo = knobs.sendSample(bens.id, roomID, 'photo');
  const anna = await (await launch()).signIn(annas);
  await openChat(anna, bens.name);
  const lastRead = () => {
    const marks = server.record.events.filter(({ name }) => name === 'read_message');
    return (marks.at(-1)?.payload as { maxMessageId: string } | undefined)?.maxMessageId;
  };
  await expect.poll(lastRead).toBe(photo._id);

  for (const [name, cover] of Object.entries(COVERS)) {
    await cover(anna, server);
    if (name !== 'a call') {
      const { confId } = knobs.ringAs(bens.id, annas.id);
      await expect.poll(() => lastNotice(anna), { message: name }).toBe('Incoming call');
      const ringing = await anna.window('call-request');
      await Promise.all([ringing.waitForEvent('close'), knobs.endCall(confId)]);
    }
    const text = `Written under ${name}`;
    const readBefore = lastRead();
    const written = knobs.write(bens.id, annas.id, text);
    await expect.poll(() => lastNotice(anna), { message: name }).toContain(text);
    expect(lastRead(), name).toBe(readBefore);

    await anna.inHost(({ desktop }) => desktop.notices.at(-1)?.emit('click'));
    // A click that something would catch waits.
    await messageRow(anna, text).click({ trial: true });
    await expect.poll(lastRead, { message: name }).toBe(written._id);
    await anna.page.keyboard.type('Yes');
    await sight(messageField(anna)).toHaveText('Yes');
    await send(anna, name);
  }
});
