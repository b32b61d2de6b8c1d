import { LANGUAGES } from '../../app/shared/records';
import type { Screens } from '../support/Screens';

export default (async ({ launch, server, shoot }) => {
  const { knobs, links } = server;
  const [anna] = server.accounts;

  for (const APP_LANGUAGE of LANGUAGES.filter(({ code }) => code === 'en' || code === 'ru')) {
    const app = await launch({ settings: { APP_LANGUAGE } });
    const { page } = app;
    const submit = () => page.locator('#btn-login').click();
    const open = (route: string) => page.evaluate((hash) => location.assign(hash), `#${route}`);
    const show = async (name: string, sight: string) => {
      await page.locator(sight).waitFor();
      await shoot(`sign-in-${name}-${APP_LANGUAGE.code}`, page);
    };

    await show('empty', '#tb-password');
    knobs.hold('/user/signin');
    await app.submitSignIn({ ...anna, password: 'not the password' });
    await show('busy', '[aria-busy="true"]');
    knobs.behave();
    await show('refused', '#auth-form-general-error');

    await page.locator('.js-change-server').click();
    await show('server', '[name="serverurl"]');
    knobs.hold('/test/');
    await submit();
    await show('server-check', '.auth-loader');
    await open('login');
    await page.locator('.js-change-server').click();
    knobs.behave();
    await page.locator('[name="serverurl"]').fill('larkfield');
    await submit();
    await show('server-refused', '#auth-settings-form-server-error');

    knobs.hold('/system/feature');
    knobs.setFeature('nerlo-oauth2', true);
    await open('login?isAutoLogged=true?autoLoginType=by-config-file-with-server-and-organization');
    await show('loading', '.auth-loader');
    knobs.behave();
    await show('preset', '.auth-hint');

    await open(`join/${links.plain}?${server.address}`);
    await page.locator('#tb-name').fill('Maria Lindqvist');
    await show('guest', '#tb-name');
    await page.getByRole('checkbox').click();
    await page.locator('#tb-email').fill('maria@');
    await show('guest-email', '#auth-form-general-error');
    await page.getByRole('tab').last().click();
    await page.locator('#tb-password').fill('не тот пароль');
    await page.locator('.js-show-password').click();
    await show('layout', '#auth-form-password-error');
    for (let attempt = 0; attempt < 3; attempt++) await submit();
    await show('locked', '#btn-login:has-text("00:")');

    await open(`join/${links.oneTimeCode}?${server.address}`);
    await page.locator('#tb-required-email').fill('maria.lindqvist@partner.example');
    await page.locator('#tb-name').fill('Maria Lindqvist');
    await submit();
    await page.locator('#tb-code').fill('40271');
    await submit();
    await show('code', '#auth-form-general-error');

    await open(`join/${links.expired}?${server.address}`);
    await show('expired', '.js-auth-info');

    knobs.answerWith({ path: '/system/feature', status: 502, times: 9 });
    await open('login');
    await show('no-server', '.js-server-trouble');
    knobs.behave();

    await open('login/server');
    knobs.setFeature('hide-internal-login', true);
    await open('login');
    await show('corporate-only', '#btn-login-by-nerlo');
    knobs.setFeature('hide-internal-login', false);
    knobs.setFeature('nerlo-oauth2', false);
    await app.quit();
  }
}) satisfies Screens;
