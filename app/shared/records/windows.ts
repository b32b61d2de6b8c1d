import * as z from 'zod/mini';

/** A window's token is the file name of the page that it shows. */
export enum Window {
  Main = 'index.html',
  About = 'about.html',
  CallRequest = 'call-request.html',
  DesktopCapture = 'desktop-capture.html',
  ReleaseNotes = 'release-notes.html',
  Splash = 'splash.html',
  MediaTroubleshooting = 'media-troubleshooting.html',
}

export enum ExternalWindow {
  SignInByNerlo = 'sign-in-by-nerlo',
  Default = 'external-window',
}

export enum View {
  SuperAppLoading = 'super-app-loading',
}

export const windowTokens = Object.values(Window);
export const externalWindowTokens = Object.values(ExternalWindow);
export const viewTokens = Object.values(View);

export const BROWSER_PANEL_PAGE = 'browser-panel.html';
export const SUPER_APP_LOADING_PAGE = 'super-app-loading.html';
/** The runtime shows it for every question of the host. */
export const DIALOG_PAGE = 'dialog.html';

/** The file name of one of the application's own pages. */
export type Page = `${Window}` | typeof BROWSER_PANEL_PAGE | typeof SUPER_APP_LOADING_PAGE | typeof DIALOG_PAGE;

/** Any other window progress is a percentage. */
export enum ProgressBarState {
  disabled = -1,
  finished = 100,
}

/** The two extra records declare no fields, so a page cannot choose a window's options. */
export const createExternalWindowSchema = z.object({
  token: z.string(),
  options: z.object({
    url: z.string(),
    /** Of the window, until the page at the address gives it one. */
    title: z.optional(z.string()),
    parentWindowExtraOptions: z.optional(z.object({})),
    panelViewExtraOptions: z.optional(z.object({})),
  }),
});
type ExternalWindowRequest = z.infer<typeof createExternalWindowSchema>;
export type ExternalWindowOptions = ExternalWindowRequest['options'];

/** The id of the element that holds the messenger page below the title bar. There is none outside the host. */
export const TITLE_BAR_CONTENT_AREA = 'titleBarContentArea';
