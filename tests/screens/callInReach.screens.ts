import { reactToCall } from '../support/calls';
import { openChat } from '../support/chats';
import { openSettings } from '../support/openSettings';
import type { Screens } from '../support/Screens';
import { beginWithMessage } from '../support/writing';

/** A running call under a question, a form, a viewer, the choice of a chat and the notice of a recording. */
export default (async ({ launch, server, shoot }) => {
  const [anna, ben] = server.accounts;
  server.knobs.write(ben.id, anna.id, 'The plan is ready');
  const app = await (await launch({ hasDevices: true })).signIn(anna);
  const { page } = app;
  await page.setViewportSize({ width: 800, height: 650 });
  const picture = page.locator('.conference-modal video[data-state="play"]').first();
  await openChat(app, ben.name);
  const { confId } = server.knobs.ringAs(ben.id, anna.id);
  await reactToCall(app, 'Answer');
  await picture.waitFor();

  server.knobs.setRecording(confId, ben.id, true);
  await page.getByRole('dialog').waitFor();
  await shoot('call-recording-notice', page);
  // Whoever does nothing stays.
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  await page.setViewportSize({ width: 800, height: 650 });

  await beginWithMessage(app, 'The plan is ready', 'Delete');
  await page.getByRole('dialog').waitFor();
  await shoot('call-under-question', page);
  await page.keyboard.press('Escape');

  await app.button('new').click();
  await page.locator('.group-modal').getByRole('textbox').first().fill('Launch');
  await shoot('call-under-form', page);
  await app.button('Cancel').click();

  await openSettings(app, 'Sound and video');
  await shoot('call-under-settings', page);
  await page.keyboard.press('Escape');

  await beginWithMessage(app, 'The plan is ready', 'Forward');
  await shoot('call-beside-forward', page);
  await page.keyboard.press('Escape');

  server.knobs.leaveCall(confId, ben.id);

  const group = server.knobs.ringAs(ben.id, server.roomId);
  server.knobs.addCallParticipants(group.confId, 3);
  await reactToCall(app, 'Answer');
  await page.locator('.conference-modal .js-tools-media-settings').click();
  await page.getByRole('dialog').waitFor();
  await shoot('call-full-under-settings', page);
}) satisfies Screens;
