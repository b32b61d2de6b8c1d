/*
 * Checks links and extension numbers through the group's dialog and the info panel, in a browser.
 * A test usually prepares the room with `changeRoom`, works the controls by their visible names,
 * and then compares `writes()` with the exact requests expected of the dialog. Clipboard, server
 * version and configuration are replaced where a test depends on them. The question before a
 * removal appears because the dialogs are given a count of waiting requests.
 */
import { page } from '@vitest/browser/context';
import Backbone from 'backbone';
import { expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { EDIT_GROUP_STEPS } from '../../core/consts';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import type { AccessRequestCountModel, RoomLink } from '../../records/rooms';
import { button, isClosed, modalStageEachTest, press, sees, toggle } from '../testing/modalStage';
import { InfoPanelExtNumberView } from './InfoPanelExtNumberView';
import { InfoPanelLinkView } from './InfoPanelLinkView';
import { lifetimeChoices, newLink } from './linkLifetimes';

const { stage, asAnna, open, edit, loadChat, readRoom, writes } = modalStageEachTest();
const DAY_MS = 24 * 3600_000;
/**
 * Any count above zero makes the removal of a link ask first.
 */
const twoRequests = () => new Backbone.Model({ count: 2 }) as unknown as AccessRequestCountModel;
/**
 * Changes the room on the server, past the dialog under test. The expectations on `writes()` do
 * not include these requests.
 */
const changeRoom = (changes: object) => asAnna(`PUT /room/${stage.server.roomId}`, changes);
const menuItem = (name: string) => page.getByRole('menuitem', { name, exact: true });

/**
 * The array is returned empty and filled in place as copies happen, so it must be set up before
 * the first copy.
 */
function watchClipboard(): string[] {
  const copies: string[] = [];
  vi.spyOn(DataTransfer.prototype, 'setData').mockImplementation((_type, text) => void copies.push(text));
  return copies;
}

test('offers the lifetimes that the server knows and that have not run out', () => {
  // The second link is twelve hours old, so 2 hours have run out, and 0 stays because it is the
  // link's own lifetime. The third is three days old: 2 and 24 hours are gone, 168 remain. The
  // fourth has a lifetime of 60 minutes, which joins the usual ones as 1 hour. A new link has no
  // creation time, so nothing has run out for it.
  const cases: [version: string, link: () => RoomLink, hours: number[]][] = [
    ['1.6.7', newLink, [2, 24, 168, 2160]],
    ['1.6.7', () => ({ duration: 0, createdAt: Date.now() - DAY_MS / 2 }), [24, 168, 2160, 0]],
    ['1.6.8', () => ({ duration: 10_080, createdAt: Date.now() - 3 * DAY_MS }), [168, 2160, 0]],
    ['1.6.8', () => ({ duration: 60, createdAt: Date.now() }), [1, 2, 24, 168, 2160, 0]],
  ];
  for (const [version, link, hours] of cases) {
    // The version has to be in place before `link()` is called, because `newLink` picks its
    // duration by it. That is why the cases hold functions and not finished links.
    runServerVersion(version);
    expect(lifetimeChoices(link()).map((minutes) => minutes / 60)).toEqual(hours);
  }
});

test('asks before a link with requests goes; the new one admits as it did, and is told in an invitation', async () => {
  const copies = watchClipboard();
  await changeRoom({ link: { update: { url: stage.server.links.plain, byApproveAccess: 1 } } });
  await edit({ initialStep: EDIT_GROUP_STEPS.EXTERNAL_LINK, accessRequestsCount: twoRequests() });
  await toggle('External link').click();
  await page.getByRole('dialog').last().getByRole('button', { name: 'Cancel' }).click();
  // The click alone turns the switch off; only the refusal brings it back, since the model never
  // changed.
  await expect.element(toggle('External link')).toBeChecked();
  await press('Remove link', 'OK');
  await toggle('External link').click();
  await sees('The link will be generated and copied after editing the group');
  await page.getByRole('combobox').click();
  await page.getByText('7 days').click();
  await press('Save');
  await sees('Access is provided by the link');
  // Seven days are 7 * 24 * 60 = 10,080 minutes. The approval setting comes from the link that was
  // removed a moment before.
  const create = { duration: 10_080, byApproveAccess: 1, useOneTimePassword: 0 };
  expect(await writes()).toEqual([['PUT', { link: { create } }]]);

  await press('Copy invitation');
  // The first two lines of the invitation are left out of the comparison.
  expect(copies[0]?.split('\n').slice(2)).toEqual([
    'Subject: Weekly sync',
    expect.stringMatching(/^Access to the link will be granted until \d/),
    'Join the group:',
    `${loginUserManager.getServer()}/#join/${(await readRoom()).link?.url}`,
  ]);
});

test('keeps the lifetime of an expired link, and reports no copy that the clipboard refused', async () => {
  // Two hours of life, created a day ago: it ended 22 hours ago.
  const link = { url: 'code', duration: 120, createdAt: Date.now() - DAY_MS };
  open({ isCreate: false, initialStep: EDIT_GROUP_STEPS.EXTERNAL_LINK, model: { _id: 'room', link } });
  await page.getByText('2 hours').last().click();
  // The click on the lifetime must open no form, and the button for changing it must be hidden as
  // well.
  expect([page.getByRole('combobox').query(), button('Change the validity').query()]).toEqual([null, null]);

  // Makes the browser refuse the copy command, so that the failure has to reach the user as a
  // message.
  vi.spyOn(document, 'execCommand').mockReturnValue(false);
  await press('Copy link');
  await sees('Not copied');
});

test('asks before approval or mobile-only access ends, and sends the switches as the server keeps them', async () => {
  const url = stage.server.links.plain;
  await changeRoom({ link: { update: { url, byApproveAccess: 1 } } });
  await edit({ initialStep: EDIT_GROUP_STEPS.PERMISSIONS, accessRequestsCount: twoRequests() });
  await toggle('Access to group by request').click();
  await press('OK');
  await toggle('Viewing the chat by guest users').click();
  await toggle('Secure chat').click();
  await toggle('Access for mobile clients only').click();
  await page.getByRole('dialog').last().getByRole('button', { name: 'Cancel' }).click();
  await expect.element(toggle('Access for mobile clients only')).toBeChecked();
  await toggle('Access for mobile clients only').click();
  await press('Permit', 'Save');
  await isClosed();
  const link = { update: { url, byApproveAccess: 0 } };
  // Approval belongs to the link and travels inside it with the url. The guest switch is stored in
  // reverse: off is sent as 1. The mobile-only setting, which ends up switched off, is not sent.
  expect(await writes()).toEqual([['PUT', { link, safeChat: 1, guestMessageAccessForbidden: 1 }]]);
});

test('a question about a link goes with the link, and makes no new one', async () => {
  const url = stage.server.links.plain;
  await changeRoom({ link: { update: { url, byApproveAccess: 1 } } });
  await edit({ initialStep: EDIT_GROUP_STEPS.PERMISSIONS, accessRequestsCount: twoRequests() });
  await toggle('Access to group by request').click();
  await sees('Are you sure you want to disable access by request?');
  // Takes the link away while the question about it is still open.
  await changeRoom({ link: { delete: url } });
  await expect.element(button('OK')).not.toBeInTheDocument();
  await press('Save');
  await isClosed();
  // The question that vanished must not count as a yes, or saving would send a change for a link
  // that is gone.
  expect(await writes()).toEqual([]);
});

test('copies an extension number, promises a new one, and gives it up', async () => {
  const copies = watchClipboard();
  // The 1 asks the server for a number; the assigned one comes back in the room.
  const { room } = await changeRoom({ extensionNumber: 1 });
  await edit({ initialStep: EDIT_GROUP_STEPS.EXTENSION_NUMBER });
  await press('Copy extension number', 'Delete extension number');
  await toggle('Extension number').click();
  await sees('the extension number will be generated after editing the group');
  expect(button('Copy extension number').query()).toBeNull();
  await toggle('Extension number').click();
  await press('Save');
  await isClosed();
  // Switching on and off again leaves only the final state to save, a single 0 that gives the
  // number up.
  expect([copies, await writes()]).toEqual([[room.extensionNumber], [['PUT', { extensionNumber: 0 }]]]);
});

test("the panel's rows offer what the user may do at the moment of the click", async () => {
  const copies = watchClipboard();
  const { room } = await changeRoom({ extensionNumber: 1 });
  await changeRoom({ link: { update: { url: stage.server.links.plain, byApproveAccess: 1 } } });
  vi.spyOn(appStateManager, 'getVeskoConfig').mockReturnValue({ applicationPhoneNumber: '74950001122' } as never);
  const model = await loadChat();
  const link = page.elementLocator(stage.show(new InfoPanelLinkView({ model, getRequestsCount: twoRequests })).el);
  const numberRow = stage.show(new InfoPanelExtNumberView({ model })).el;
  // Each call clicks the row again, so the menu is built from the rights of that moment.
  const number = () => page.elementLocator(numberRow).click();

  await link.click();
  await menuItem('Remove link').click();
  await press('OK');
  await expect.poll(() => model.getLink()).toBeNull();

  // A new object is set, because a change made inside the old one would fire no event.
  model.set({ room: { ...model.get('room'), userStatus: 0 } });
  await number();
  // Copying and removing are both still offered after this change of status.
  expect(page.getByRole('menuitem').elements()).toHaveLength(2);
  await menuItem('Copy ext. number').click();
  expect(copies).toEqual([`74950001122, ${room.extensionNumber}`]);

  loginUserManager.updateUser({ type: 4 });
  await number();
  // After the change of user type one entry is left. Polling gives the menu time to be replaced.
  await expect.poll(() => page.getByRole('menuitem').elements()).toHaveLength(1);
});
