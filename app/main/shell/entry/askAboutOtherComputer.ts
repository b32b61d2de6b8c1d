import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Application, OtherComputer } from '../../../runtime/api';
import { HIDDEN_SWITCH } from '../../services/auto-launch/BaseAutoLaunch';
import { container, TYPES } from '../container';

/**
 * In a home on the network another computer's messenger has the files. The engine shows the question on a folder that goes
 * with this process; the answer is a new start.
 */
export async function askAboutOtherComputer(app: Application, { name, isSilent }: OtherComputer): Promise<void> {
  container.get(TYPES.Logger).info(`Another computer has the user-data folder: ${name}${isSilent ? ', silent' : ''}`);
  // A checkout may run where nobody sees the window.
  console.info(`Nerlo-Cordo on ${name} has the files in ${app.folder('userData')}. A question in the window leads on.`);
  const folder = mkdtempSync(join(tmpdir(), 'nerlo-cordo-'));
  process.once('exit', () => rmSync(folder, { recursive: true, force: true }));
  app.setUserDataFolder(folder);
  await app.start();
  const { dialogs, windows } = container.get(TYPES.Runtime);
  app.on('secondStart', () => windows.all()[0]?.show());

  const { t } = container.get(TYPES.I18n).i18n;
  const kind = isSilent ? 'silent-computer' : 'other-computer';
  const choices = ['try-again', ...(isSilent ? ['open-here'] : []), 'credential-store-closed-quit'];
  const answer = await dialogs.message({
    kind: 'question',
    title: t('app-full-name'),
    message: t(`${kind}-message`).replace('%n', () => name),
    detail: t(`${kind}-detail`),
    buttons: choices.map((choice) => t(choice)),
    isUnasked: app.args.includes(HIDDEN_SWITCH),
  });
  if (choices[answer] === 'open-here') app.forgetOtherComputer();
  if (answer < choices.length - 1) app.relaunchAfterQuit(app.args.filter((arg) => arg !== HIDDEN_SWITCH));
  await app.quit();
}
