/*
 * Gives each of the smaller pages a bridge with just the members it uses. A start function opens a
 * HostLine under the name of its page, builds the members on that line and exposes them under one
 * global name. Where the page follows the user's settings, the same line then serves to put theme
 * or language on the document. A member added here must also be added to the table in the bridge
 * tests, which compares the exact names.
 */
import type { PageRuntime } from '../runtime/api/page';
import { captureMembers, createIpc, createRpcLink, HostLine } from '../shared/bridge';
import { IpcPlatformEvent } from '../shared/channels';
import { HOST_BRIDGE_GLOBAL, type HostBridge } from '../shared/HostBridge';
import { BROWSER_PANEL_PAGE, DIALOG_PAGE, SUPER_APP_LOADING_PAGE, Window } from '../shared/records/windows';
import { RPC_CHANNEL, RPC_LINK_GLOBAL } from '../shared/rpc/protocol';
import { languageFromSettings, themeFromSettings } from './themeFromSettings';

function expose(runtime: PageRuntime, members: Partial<HostBridge>): void {
  runtime.expose(HOST_BRIDGE_GLOBAL, members);
}

export function startBrowserPanelBridge(runtime: PageRuntime): void {
  const host = new HostLine(BROWSER_PANEL_PAGE, runtime);
  expose(runtime, { process: { type: 'renderer' } });
  // A second global beside the bridge, on another RPC channel than the messenger's own link.
  runtime.expose(RPC_LINK_GLOBAL, createRpcLink(host, RPC_CHANNEL.EXTERNAL_WINDOW));
  themeFromSettings(host);
  languageFromSettings(host);
}

export function startCallRequestBridge(runtime: PageRuntime): void {
  expose(runtime, { ipc: createIpc(new HostLine(Window.CallRequest, runtime)) });
}

export function startDesktopCaptureBridge(runtime: PageRuntime): void {
  const host = new HostLine(Window.DesktopCapture, runtime);
  expose(runtime, { ipc: createIpc(host), ...captureMembers(host), process: { platform: runtime.platform } });
}

export function startDialogBridge(runtime: PageRuntime): void {
  const host = new HostLine(DIALOG_PAGE, runtime);
  // The page gets no operations: theme and language reach it through its document.
  expose(runtime, {});
  themeFromSettings(host);
  languageFromSettings(host);
}

export function startMediaTroubleshootingBridge(runtime: PageRuntime): void {
  const host = new HostLine(Window.MediaTroubleshooting, runtime);
  expose(runtime, {
    ipc: createIpc(host),
    mediaAccess: { getMediaAccessStatus: (kind) => host.sendSync(IpcPlatformEvent.getMediaAccessStatus, kind) },
    process: { arch: runtime.arch, platform: runtime.platform },
  });
  themeFromSettings(host);
}

export function startSplashBridge(runtime: PageRuntime): void {
  const host = new HostLine(Window.Splash, runtime);
  expose(runtime, { ipc: createIpc(host) });
  themeFromSettings(host);
}

export function startSuperAppLoadingBridge(runtime: PageRuntime): void {
  expose(runtime, { process: { type: 'renderer' } });
  // The line stays inside the bridge, so the page itself cannot send anything over it.
  themeFromSettings(new HostLine(SUPER_APP_LOADING_PAGE, runtime));
}
