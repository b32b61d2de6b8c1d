import { BROWSER_PANEL_PAGE, DIALOG_PAGE, type Page, SUPER_APP_LOADING_PAGE, Window } from '../records/windows';

/** The bridge scripts, by the name that a window's options give. */
export enum Bridge {
  Main = 'main',
  BrowserPanel = 'browser-panel',
  CallRequest = 'call-request',
  DesktopCapture = 'desktop-capture',
  Dialog = 'dialog',
  MediaTroubleshooting = 'media-troubleshooting',
  Splash = 'splash',
  SuperAppLoading = 'super-app-loading',
}

const pages = new Map<string, Page>([
  [Bridge.Main, Window.Main],
  [Bridge.BrowserPanel, BROWSER_PANEL_PAGE],
  [Bridge.CallRequest, Window.CallRequest],
  [Bridge.DesktopCapture, Window.DesktopCapture],
  [Bridge.Dialog, DIALOG_PAGE],
  [Bridge.MediaTroubleshooting, Window.MediaTroubleshooting],
  [Bridge.Splash, Window.Splash],
  [Bridge.SuperAppLoading, SUPER_APP_LOADING_PAGE],
]);

/** The empty text for an unknown bridge: no channel lists that. */
export function pageOfBridge(bridge: string): Page | '' {
  return pages.get(bridge) ?? '';
}
