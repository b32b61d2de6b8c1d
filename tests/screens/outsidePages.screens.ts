import { suiteSettings } from '../../app/main/testing/suiteSettings';
import type { Screens } from '../support/Screens';

const NOBODY = 'http://127.0.0.1:1';

export default (async ({ launch, server, shoot }) => {
  const [account] = server.accounts;
  server.knobs.openSuiteTo(account.id);
  const data = suiteSettings({ Cordo: server.address, Ombra: NOBODY });
  server.knobs.answerWith({ path: '/document/settings', body: { code: 1, data }, times: 99 });
  const app = await (await launch()).signIn(account);
  await app.button('Ombra').click();
  const loader = await app.window('super-app-loading.html');
  await loader.getByRole('button', { name: 'Try again' }).waitFor();
  await shoot('service-unavailable', loader);

  await app.inHost(
    ({ container, TYPES }, url) =>
      container
        .get(TYPES.WindowManagementService)
        .createExternalWindow('external-window', { url, title: 'Plan.xlsx' })
        .then(() => {}),
    `${NOBODY}/doc.html`,
  );
  const panel = await app.window('browser-panel.html');
  await panel.getByRole('button', { name: 'Try again' }).waitFor();
  await shoot('document-unavailable', panel);
}) satisfies Screens;
