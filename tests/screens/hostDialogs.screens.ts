import { IpcI18nMessageType } from '../../app/shared/channels';
import { LANGUAGES, Theme } from '../../app/shared/records';
import type { Screens } from '../support/Screens';

const certificate = {
  subjectName: 'im.example',
  issuerName: 'Example Root',
  fingerprint: 'sha256/AAAA',
  validExpiry: 0,
};

export default (async ({ launch, shoot }) => {
  for (const APP_LANGUAGE of LANGUAGES.filter(({ code }) => code === 'en' || code === 'ru')) {
    const app = await launch({ settings: { APP_LANGUAGE, APP_THEME: Theme.Dark } });
    const { code } = APP_LANGUAGE;
    async function shootDialog(name: string): Promise<void> {
      const page = await app.window('dialog.html');
      await page.getByRole('button').first().waitFor();
      await shoot(`dialog-${name}-${code}`, page, { isFixedSize: true });
      const closed = page.waitForEvent('close');
      // The page may be gone before it could tell that the key was pressed.
      await Promise.all([closed, page.keyboard.press('Escape').catch(() => {})]);
    }

    await app.inHost(({ desktop, ownDialogs }) => {
      desktop.dialogs.script.message = (box) => ownDialogs.message(box);
    });
    await app.inHost(({ container, TYPES }, reason) => {
      void container.get(TYPES.I18n).changeTranslation(undefined, reason);
    }, IpcI18nMessageType.LanguageChanged);
    await shootDialog('restart');

    await app.inHost(({ container, TYPES }, shown) => {
      const url = 'https://im.example/api/v2/test';
      void container.get(TYPES.CertificateStorageService).showTrustCertificateDialog(shown, url);
    }, certificate);
    await shootDialog('certificate');

    await app.inHost(({ runtime, ownDialogs }) => {
      void ownDialogs.saveFile({ title: 'Save', defaultPath: `${runtime.app.folder('app')}/report.pdf` });
    });
    await shootDialog('save-file');
    await app.quit();
  }
}) satisfies Screens;
