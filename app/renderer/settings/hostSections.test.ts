import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { IpcAutoLaunchEvent, IpcBadgeEvent, IpcI18nEvent } from '../../shared/channels/names';
import { BadgeInfoType, BadgePosition, LANGUAGES } from '../../shared/records';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { localizationManager } from '../core/i18n';
import { localStorageManager } from '../core/storage';
import { hearDialogs, stageWithServerEachTest, visibleLines } from '../testing';
import { SettingsMainView } from './SettingsMainView';

const stage = stageWithServerEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
const list = () => document.querySelector('.settings-list') as HTMLElement;

async function open(active: string): Promise<void> {
  await stage.signIn();
  const dialog = new SettingsMainView({ active }).open();
  stage.onClose(() => void dialog.remove());
}

async function choose(title: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: title }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

test('only languages that the program speaks are offered, and one message tells the host of all that changed', async () => {
  const [russian, english] = LANGUAGES;
  const restarts = () => stage.host.sentOn(IpcI18nEvent.changeTranslation);
  await stage.server.knobs.addLanguage('es', 'Spanish', 'Español');

  await open('localization');
  await button('Change the language').click();
  await page.getByRole('combobox', { name: 'Language:' }).click();
  expect(
    page
      .getByRole('option')
      .elements()
      .map(({ textContent }) => textContent?.trim()),
  ).toEqual(['Русский', 'English']);
  await userEvent.keyboard('{Escape}');
  await button('Save').click();
  expect(restarts()).toEqual([]);

  await open('localization');
  await button('Change the language').click();
  await choose('Language:', 'English');
  await button('Save').click();
  await open('localization');
  await button('Change the language').click();
  await choose('Language:', 'Русский');
  await button('Change the formats').click();
  await button('Save').click();
  expect(restarts()).toEqual([
    [english, 'i18n-message-language-changed'],
    [russian, 'i18n-message-localization-changed'],
  ]);
});

test('languages that come late leave the focus to a user who has gone on', async () => {
  await stage.server.knobs.hold('/lang/list');
  await open('localization');
  await button('Change the language').click();
  await button('Change the formats').click();
  await stage.server.knobs.release();
  await expect.element(page.getByRole('combobox', { name: 'Language:' })).toBeVisible();
  await expect.element(page.getByRole('combobox', { name: 'Date format:' })).toHaveFocus();
});

test('a format counts only from Save on, also when the server names no languages', async () => {
  const stored = () => JSON.parse(localStorageManager.get('localTimeAndDateFormat') ?? '{}').timeFormatID;
  await stage.server.knobs.answerWith({
    path: '/lang/list',
    times: 2,
    body: { code: 1, data: ['ru', null, 7], time: 1 },
  });
  for (const [end, timeFormatID, text] of [
    ['Cancel', 1, '24 hours'],
    ['Save', 2, '12 hours'],
  ] as const) {
    await open('localization');
    await button('Change the language').click();
    await button('Change the formats').click();
    await choose('Time format:', '12 hours');
    await button(end).click();
    expect([stored(), localizationManager.formatDateService.localTimeAndDateFormat.timeFormatID]).toEqual([
      timeFormatID,
      timeFormatID,
    ]);
    await open('localization');
    expect(visibleLines(list())).toContain(text);
    await button('Cancel').click();
  }
  expect(stage.host.sentOn(IpcI18nEvent.changeTranslation)).toEqual([[false, 'i18n-message-date-changed']]);
});

test('of two previews the newer one stays, and the size on the slider is saved though the host draws none', async () => {
  const style = { badgeSize: 0.55, position: BadgePosition.Center };
  const answers: ((pictures: string[]) => void)[] = [];
  const { host } = stage;
  host.answer(IpcAutoLaunchEvent.getIsAutoLaunchEnabled, () => true);
  host.answer(IpcBadgeEvent.getTrayBadgeStyle, () => style);
  host.answer(IpcBadgeEvent.getTaskbarBadgeStyle, () => null);
  host.answer(IpcBadgeEvent.getBadgeInfoType, () => BadgeInfoType.UnreadChats);
  host.answer(IpcBadgeEvent.getDefaultTrayBadgeStyle, () => ({ ...style, badgeSize: 0.8 }));
  host.answer(IpcBadgeEvent.getTrayPreview, () => new Promise((resolve) => answers.push(resolve)));
  runServerVersion('1.10.0');

  await open('system-settings');
  await button('Reset to default').click();
  await expect.poll(() => answers).toHaveLength(2);
  const pictureOf = (size: string) => `data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" id="${size}"/>`;
  for (const [index, size] of [
    [1, '80'],
    [0, '55'],
  ] as const)
    answers[index]?.(Array(3).fill(pictureOf(size)));
  await expect.element(page.getByAltText('badge-settings-over')).toHaveAttribute('src', pictureOf('80'));
  expect(host.sentOn(IpcBadgeEvent.getTrayPreview)).toEqual([[{}], [{ style: { ...style, badgeSize: 0.8 } }]]);
  await expect.element(page.getByRole('radio', { name: 'Number of unread chats' })).toBeChecked();

  const startsWithSystem = page.getByRole('checkbox');
  await startsWithSystem.click();
  await startsWithSystem.click();
  await page.getByRole('slider').click();
  await userEvent.keyboard('{End}');
  await button('Save').click();
  expect(host.sentOn(IpcBadgeEvent.updateTrayBadgeStyle)).toEqual([[{ style: { ...style, badgeSize: 1 } }]]);
  expect(host.sentOn(IpcAutoLaunchEvent.toggleAutoLaunch)).toEqual([]);
});

test('an older server leaves only the start with the system, and a failure to change that is shown', async () => {
  stage.host.answer(IpcBadgeEvent.getTrayBadgeStyle, () => ({ badgeSize: 0.8, position: BadgePosition.Center }));
  stage.host.answer(IpcAutoLaunchEvent.toggleAutoLaunch, () => Promise.reject(new Error('read-only')));
  const alerts: string[] = [];
  hearDialogs(({ title = '' }) => alerts.push(title));
  runServerVersion('1.9.0');
  await open('system-settings');
  await page.getByText('Launch an application in the background').click();
  expect(visibleLines(list())).toEqual([
    'Settings for auto launch at system startup',
    'Launch an application in the background',
  ]);
  await button('Save').click();
  await expect.poll(() => alerts).toEqual(['Saving error. Try again later']);
  expect(stage.host.sentOn(IpcBadgeEvent.setBadgeInfoType)).toEqual([]);
});
