import { expect as expectSight } from 'playwright/test';
import { test } from '../support';
import { reactToCall } from '../support/calls';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });

const callsRow = (app: RunningApp, name: string) =>
  app.page.getByRole('list', { name: 'Calls' }).getByRole('listitem').filter({ hasText: name });
const openCalls = (app: RunningApp) => app.page.getByRole('link', { name: 'Calls' }).click();

test('a call from the history rings the other, runs on both rows, and stands on top of the history', async ({
  launch,
  server,
}) => {
  const [first, second] = server.accounts;
  const people = [first, second].map(async (account) => (await launch()).signIn(account));
  const [anna, ben] = (await Promise.all(people)) as [RunningApp, RunningApp];

  // A missed call first: it gives both sides a row to open.
  const { confId } = server.knobs.ringAs(second.id, first.id);
  await openCalls(anna);
  await sight(callsRow(anna, second.name)).toContainText('Calling...');
  server.knobs.endCall(confId);
  await sight(callsRow(anna, second.name)).toContainText('Missed call');
  await openCalls(ben);

  await callsRow(anna, second.name).click();
  await sight(anna.page.getByRole('option')).toHaveCount(1);
  await anna.page.getByRole('button', { name: 'Start a call' }).click();
  await reactToCall(ben, 'Answer');
  for (const [app, other] of [
    [anna, second],
    [ben, first],
  ] as const)
    await sight(callsRow(app, other.name)).toContainText(/Ongoing call\s*00:\d\d/);
  await sight(anna.page.getByRole('option')).toHaveCount(2);

  await callsRow(anna, second.name).getByRole('button', { name: 'Hang up' }).click();
  await sight(callsRow(anna, second.name)).toContainText(/Outgoing call – 00:00:\d\d/);
  await sight(callsRow(ben, first.name)).toContainText(/Incoming call – 00:00:\d\d/);
  await sight(anna.page.getByRole('option').first()).toContainText(/Outgoing\s*\d+ sec/);
});

test('a group call that nobody here has touched is told by dot, row and history, until it is in sight', async ({
  launch,
  server,
}) => {
  const [account, ben, vera] = server.accounts;
  const anna = await (await launch()).signIn(account);
  const dot = anna.page.getByRole('img', { name: 'There are missed or ongoing calls' });
  // Only timers that are made after this follow the clock.
  await anna.page.clock.install();
  const { confId } = server.knobs.ringAs(ben.id, server.roomId);
  server.knobs.joinCall(confId, vera.id);
  const ringing = await anna.window('call-request');
  server.knobs.advanceClock(20_000);
  await Promise.all([ringing.waitForEvent('close'), anna.page.clock.fastForward(20_000)]);
  await openCalls(anna);
  const row = callsRow(anna, 'Weekly sync');
  await sight(row).toContainText('Ongoing call');
  await sight(row.getByLabel('Missed calls: 1')).toBeVisible();

  server.knobs.endCall(confId);
  await sight(row).toContainText('Missed call');
  await sight(dot).toBeVisible();
  await row.click();
  await sight(anna.page.getByRole('option')).toContainText('Missed');
  await sight(dot).toBeHidden();
});
