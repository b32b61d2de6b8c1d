import { ConfirmModalView } from '../components/popup';
import { APP_EVENTS, channel } from '../core/bus';

/** Keeps the one confirmation modal, as the main layout does. Gives the way to close it. */
export function keepConfirmModal(): () => void {
  let modal: ConfirmModalView | undefined;
  channel('app-channel').on(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, (options) => {
    modal?.remove();
    modal = new ConfirmModalView(options);
    modal.open();
  });
  channel('app-channel').on(APP_EVENTS.APP_CONFIRM_MODAL_CHANGE, (changes) => modal?.handleChangeData(changes));
  return () => void modal?.remove();
}

export function suiteSettingsWith(modules: object[]) {
  const site = { Url: 'https://suite.example' };
  const usual = { ...site, Name: '', Title: null, Icon: null, HasAccess: true, ShowItem: true };
  return {
    ...{ AppType: '', AuthType: '', IsCrypt: false, UserId: 1, DocumentServer: site, ProfileUrl: site, WebSite: site },
    ModuleSettings: { ModuleUrls: modules.map((module) => ({ ...usual, ...module })), ModulesAccess: [] },
  };
}
