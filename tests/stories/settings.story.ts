/*
 * Settings are changed through their dialogs and then checked where they take effect: in the open
 * chat, on another user's page, in the host's tray and autostart, and after a restart. The helpers
 * at the top read what a page does with camera, microphone and colours, so the stories can tell a
 * working device or a painted theme from a mere control. Values are often taken before Save and
 * compared after it, which shows both that a preview changes nothing else and that Save takes
 * effect without a reload.
 */
import { expect as expectSight } from 'playwright/test';
import type { LocalServer } from '../../local-server';
import { expect, test } from '../support';
import { attach, attachmentRows, fileOf } from '../support/attaching';
import { hearsSomebody, reactToCall, seesPicture } from '../support/calls';
import { chatRow, openChat } from '../support/chats';
import { messageRow } from '../support/history';
import { openInfoPanel } from '../support/openInfoPanel';
import { openSettings } from '../support/openSettings';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';
import { noisyPicture, storedPictures, uploadPicture } from '../support/uploads';
import { messageField, type } from '../support/writing';

test.scoped({ reusesPrograms: true });

const sight = expectSight.configure({ timeout: PATIENCE_MS });
const dialog = (app: RunningApp) => app.page.getByRole('dialog', { name: 'Sound and video' });

async function triesDevices(app: RunningApp, settings = dialog(app)): Promise<void> {
  // The width stays 0 until the camera's stream has reached the video element, so a positive one
  // shows a live picture.
  const picture = () => settings.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth);
  const level = () => settings.locator('meter').evaluate((meter: HTMLMeterElement) => meter.value);
  await sight.poll(picture).toBeGreaterThan(0);
  // The beeps come twice a second: a look each second can miss every one.
  await sight.poll(level, { intervals: [50] }).toBeGreaterThan(0);
}

/**
 * The link is passed to a second start of the program. That one ends, and the name is then asked
 * for on the page of the first, which must already be showing its sign-in button.
 */
async function enterByLink(app: RunningApp, { address, links }: LocalServer): Promise<void> {
  await app.button('Sign in').waitFor();
  await app.spawnHost([`nerlo-cordo://link?url=${address}#join/${links.plain}`]).ended;
  await app.page.getByPlaceholder('Display name', { exact: true }).fill('Maria Lindqvist');
  await app.button('Sign in').click();
}

/** Notes every track that the page gets from now on. Answers which are on. */
async function watchDevices(app: RunningApp): Promise<() => Promise<string[]>> {
  // A handle keeps the list inside the page, where the tracks are live objects. A returned value
  // would be a copy that no longer follows them.
  const tracks = await app.page.evaluateHandle(() => {
    const noted: MediaStreamTrack[] = [];
    const { mediaDevices } = navigator;
    // Bound to its owner, because the browser refuses `getUserMedia` when it is called without it.
    const capture = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wanted) => {
      const stream = await capture(wanted);
      noted.push(...stream.getTracks());
      return stream;
    };
    return noted;
  });
  // A stopped track changes to "ended" and drops out, so the answer names the devices in use at
  // the moment of asking.
  return () =>
    tracks.evaluate((noted) => noted.filter(({ readyState }) => readyState === 'live').map(({ kind }) => kind));
}

test('the first sign-in of an installation tries the devices, and no later start does; nor has a window that is closed over the settings one on', async ({
  launch,
  server,
}) => {
  // With this setting the program counts as one in which nobody has signed in yet, which brings up
  // the dialog.
  const app = await launch({ settings: { APP_HAS_USER_EVER_LOGGED_IN: false } });
  await app.signIn(server.accounts[0]);
  await triesDevices(app);
  await app.button('Save').click();
  await sight(dialog(app)).toBeHidden();

  await app.restart();
  // Waiting for Anna's name makes sure that the page has signed in again. Without it, a count of 0
  // could just mean that it was too early.
  await app.button(server.accounts[0].name).waitFor();
  expect(await dialog(app).count()).toBe(0);

  // Must come before the dialog opens, since tracks that were handed out earlier are not noted.
  const devicesInUse = await watchDevices(app);
  const settings = await openSettings(app, 'Sound and video');
  await triesDevices(app, settings);
  // Sorted, so that the order in which the tracks arrive does not matter.
  expect((await devicesInUse()).sort()).toEqual(['audio', 'video']);
  await app.hideWindow();
  // Asked once, without a retry: hiding the window must have stopped both devices by the time
  // `hideWindow` returns.
  expect(await devicesInUse()).toEqual([]);
  await app.lookAtWindow();
  await sight.poll(devicesInUse).toHaveLength(2);
  await triesDevices(app, settings);
});

test('a guest who comes by a link tries the devices, and joins the running call', async ({ launch, server }) => {
  // The call and its participants exist before the launch, so the guest finds it running, with
  // others to see and hear.
  const { confId } = server.knobs.ringAs(server.accounts[2].id, server.roomId);
  server.knobs.addCallParticipants(confId, 2);
  const app = await launch();
  await enterByLink(app, server);
  await triesDevices(app);
  await dialog(app).getByRole('button', { name: 'Join the call' }).click();
  await Promise.all([seesPicture(app), hearsSomebody(app)]);
});

async function choose(app: RunningApp, title: string | RegExp, option: string): Promise<void> {
  await app.page.getByRole('combobox', { name: title }).click();
  await app.page.getByRole('option', { name: option, exact: true }).click();
}

test('new formats hold at once, and the running call, the unsent text and its file stay', async ({
  launch,
  server,
}) => {
  const [annaAccount, benAccount] = server.accounts;
  // Messages get their time from the server's clock. At 14:05 the two formats differ clearly:
  // "14:05" and "02:05 pm".
  server.knobs.setClock(new Date().setHours(14, 5, 0, 0));
  server.knobs.write(benAccount.id, annaAccount.id, "Two o'clock?");
  const app = await (await launch()).signIn(annaAccount);
  await openChat(app, benAccount.name);
  await type(app, 'Not sent yet');
  await attach(app, fileOf(app, 'agenda.txt', 'One point'));
  const time = messageRow(app, "Two o'clock?");
  await sight(time).toContainText('14:05');
  await app.page.setViewportSize({ width: 1400, height: 800 });
  await openInfoPanel(app);
  server.knobs.ringAs(benAccount.id, annaAccount.id);
  await reactToCall(app, 'Answer');
  await seesPicture(app);
  // The child selector matches only while the call sits directly in this container, so finding it
  // again after Save shows that it has not been moved elsewhere.
  const docked = app.page.locator('#conference-modal-mode > .conference-modal');
  await sight(docked).toBeVisible();

  await openSettings(app, 'Localization');
  await app.button('Change the formats').click();
  await choose(app, 'Time format:', '12 hours');
  await app.button('Save').click();

  // The row changes its time in place. The checks that follow would fail if the page had been
  // loaded anew for it, as the draft's focus and the call's picture would be lost.
  await sight(time).toContainText('02:05 pm');
  await sight(messageField(app)).toHaveText('Not sent yet');
  await sight(messageField(app)).toBeFocused();
  await sight(attachmentRows(app)).toContainText('agenda.txt');
  await sight(docked).toBeVisible();
  await seesPicture(app);
});

test('Ben sees at once what Anna changes about herself, and her settings lead to her manager', async ({
  anna,
  ben,
  server,
}) => {
  const [me, manager] = server.accounts;
  const save = anna.page.locator('#settings-save-btn');
  const row = chatRow(ben, me.name);
  const picture = row.locator('.contact-icon img');
  server.knobs.write(me.id, manager.id, 'Good morning');
  // Anna's first picture has an address that ends in "anna". The checks after Save rely on the new
  // one ending differently.
  await sight(picture).toHaveAttribute('src', /anna$/);

  await openSettings(anna, 'Profile');
  await anna.button('Edit the profile').click();
  // The wait for the file chooser is set up before the click that opens it, so the event cannot be
  // missed.
  const chooser = anna.page.waitForEvent('filechooser');
  await anna.button('Choose a picture').click();
  await (await chooser).setFiles('local-server/samples/media/lake.jpg');
  await anna.page.locator('.js-cropper-submit-btn').click();
  await choose(anna, 'Status:', 'On vacation');
  await save.click();
  const width = () => picture.evaluate((image: HTMLImageElement) => image.naturalWidth);
  await sight(picture).not.toHaveAttribute('src', /anna$/);
  await sight.poll(width).toBe(200);
  // The pattern refuses an address that ends in "anna" but still demands one, whereas a negated
  // assertion would also accept an image without any.
  await sight(anna.page.locator('.js-user-profile img')).toHaveAttribute('src', /^(?!.*anna$)/);

  const heading = ben.page.locator('.heading--main');
  await openChat(ben, me.name);
  // Ben is told that Anna is in a call, so his heading has something to lose when she hides that
  // status.
  server.knobs.emitTo(manager.id, 'incallstatus', { userId: me.id, inCall: 1 });
  await sight(heading).toContainText('In call');
  await openSettings(anna, 'Privacy and security');
  await anna.page.getByRole('switch', { name: 'In call' }).uncheck();
  await save.click();
  await sight(heading).not.toContainText('In call');

  await anna.page.getByRole('link', { name: 'Calls' }).click();
  server.knobs.updateUser(me.id, { manager: { _id: manager.id, name: manager.name } });
  await openSettings(anna, 'Profile');
  await anna.sees('On vacation');
  await anna.button(manager.name).click();
  await sight(anna.page.getByRole('dialog', { name: 'User information' })).toContainText(manager.name);
  await anna.page.keyboard.press('Escape');

  // As her own manager, Anna is led to her own chat instead of a dialog about a user, and the
  // settings close.
  server.knobs.updateUser(me.id, { manager: { _id: me.id, name: me.name } });
  await openSettings(anna, 'Profile');
  await anna.page.locator('.js-manager').filter({ hasText: me.name }).click();
  await sight(anna.page.locator('.heading--main')).toContainText('Saved Messages');
  await sight(save).toBeHidden();
});

/** What a chat area shows: its colours' theme, its picture's size, and how the picture lies there. */
async function lookOf({ page }: RunningApp, area: string) {
  return page.locator(area).evaluate(async (element) => {
    const { colorScheme } = getComputedStyle(element);
    const { backgroundImage, backgroundSize, opacity } = getComputedStyle(element, '::before');
    // The picture belongs to the `::before` element. If there is none, the pattern finds no
    // address and the result holds undefined as its width.
    const address = /^url\("(.*)"\)$/.exec(backgroundImage)?.[1];
    // A CSS background does not tell its own size, so the same address is loaded into an image,
    // and decoding it waits until the width is known.
    const picture = address ? Object.assign(new Image(), { src: address }) : undefined;
    await picture?.decode();
    return [colorScheme, picture?.naturalWidth, backgroundSize, opacity];
  });
}

const titleBarColour = ({ page }: RunningApp) =>
  page.locator('.title-bar').evaluate((bar) => getComputedStyle(bar).backgroundColor);

test('badge, start with the system, theme and chat background follow Save at once and outlive the restart that the language needs', async ({
  launch,
  server,
}) => {
  const [anna, ben, vera] = server.accounts;
  const app = await launch({
    prepare: ({ runtime }) => Object.defineProperty(runtime.app, 'isPackaged', { value: true }),
  });
  await app.signIn(anna);
  // One message from Ben and two from Vera make 3 unread messages in 2 unread chats, so the tray
  // shows which of the two it counts.
  for (const { id } of [ben, vera, vera]) server.knobs.write(id, anna.id, 'Hello');
  const look = () =>
    app.inHost(({ container, TYPES, desktop }) => {
      const { displayTrayCount, trayBadgeStyle } = container.get(TYPES.BadgeService);
      return { displayTrayCount, trayBadgeStyle, startsWithSystem: Boolean(desktop.logInEntry) };
    });
  await sight.poll(look).toMatchObject({ displayTrayCount: '3', startsWithSystem: true });

  await openSettings(app, 'System settings');
  await app.page.getByText('Launch an application in the background').click();
  await app.page.getByText('Number of unread chats').click();
  // Home moves the slider to its lowest value, which is the badge size of 0.4 expected below.
  await app.page.getByRole('list', { name: 'Tray counter' }).getByRole('slider').press('Home');
  await app.button('Save').click();
  await sight.poll(look).toEqual({
    displayTrayCount: '2',
    trayBadgeStyle: { badgeSize: 0.4, position: 'right-bottom' },
    startsWithSystem: false,
  });

  const [chat, preview, photoSide] = ['.dialog-chat-wrapper', '.settings-list__chat', 2000];
  await openChat(app, ben.name);
  // Taken before the dialog opens. Until Save, only the preview may differ from these values.
  const [chatBefore, barBefore] = [await lookOf(app, chat), await titleBarColour(app)];
  let dialog = await openSettings(app, 'Interface');
  await dialog.getByText('Dark', { exact: true }).click();
  await dialog.getByRole('button', { name: 'Picture 1', exact: true }).click();
  await dialog.getByRole('slider').fill('60');
  await dialog.getByText('Fit to the screen size').click();
  expect(await lookOf(app, preview)).toEqual(['dark', 1200, 'cover', '0.6']);
  expect([await lookOf(app, chat), await titleBarColour(app)]).toEqual([chatBefore, barBefore]);

  await dialog.getByRole('button', { name: 'Save' }).click();
  // Read once, without a retry, so the chat must have its new look as soon as the click on Save is
  // done.
  expect(await lookOf(app, chat)).toEqual(['dark', 1200, 'cover', '0.6']);
  expect(await titleBarColour(app)).not.toBe(barBefore);
  const stored = await app.page.evaluate(() => JSON.parse(localStorage.getItem('ls_settings') ?? ''));
  // The slider's 60 is kept as the fraction 0.6, the same number that the page uses as opacity.
  expect(stored.gui.transparency).toEqual({ value: 0.6 });

  dialog = await openSettings(app, 'Interface');
  // The name promises a picture and the contents are plain text, so the refusal has to come from
  // looking into the file.
  await uploadPicture(app, dialog, 'a.png', 'no picture');
  await app.sees('This file type is not supported');
  await app.page
    .getByRole('dialog', { name: 'The file could not be loaded' })
    .getByRole('button', { name: 'Close' })
    .click();
  // Noise hardly compresses, which makes the file large for its 2000 pixels a side. It appears as
  // the third picture and is already chosen.
  await uploadPicture(app, dialog, 'b.png', noisyPicture(photoSide));
  await dialog.getByRole('button', { name: 'Picture 3', exact: true, pressed: true }).waitFor();
  await dialog.getByRole('button', { name: 'Save' }).click();
  await sight.poll(() => storedPictures(app)).toBe(1);

  await app.inHost(({ desktop }) => {
    // The answer is the index of a button: 0 for the question about restarting, 1 for other
    // dialogs.
    desktop.dialogs.script.message = ({ detail }) => Number(detail !== 'Restart application now?');
  });
  await openSettings(app, 'Localization');
  await app.button('Change the language').click();
  await choose(app, 'Language:', 'Русский');
  // Not awaited here, so that the story can wait for the relaunch while the click is still going
  // on.
  const save = app.button('Save').click();
  // The page may be gone before it has confirmed the click.
  await Promise.all([save.catch(() => {}), app.host.reported('relaunch')]);
  // The relaunch is only reported to the story, which therefore waits for the old program to end
  // and starts the next one itself.
  await app.host.ended;
  await app.start();
  await app.page.getByRole('link', { name: 'Контакты' }).waitFor();
  await openChat(app, ben.name);
  // A width of 2000 shows that the uploaded picture came back from storage at full size, and not
  // one of the 1200 pixels seen before.
  await sight.poll(() => lookOf(app, chat)).toEqual(['dark', photoSide, 'cover', '0.6']);
  expect(await titleBarColour(app)).not.toBe(barBefore);
  await app.page.getByRole('menuitem', { name: 'Файл', exact: true }).click();
  await app.page.getByRole('menu').getByText('О программе', { exact: true }).click();
  await (await app.window('about.html')).locator('html[data-theme="dark"]').waitFor();
});
