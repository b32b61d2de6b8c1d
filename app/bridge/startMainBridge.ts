import type { PageRuntime } from '../runtime/api/page';
import { createRpcLink, HostLine, messengerMembers } from '../shared/bridge';
import { IpcI18nEvent, IpcProgressEvent, IpcTopBarEvent } from '../shared/channels';
import { HOST_BRIDGE_GLOBAL, type MainBridge } from '../shared/HostBridge';
import { Window } from '../shared/records/windows';
import { RPC_CHANNEL, RPC_LINK_GLOBAL } from '../shared/rpc/protocol';
import { themeFromSettings } from './themeFromSettings';
import { TitleBar } from './title-bar/TitleBar';
import { whenParsed } from './whenParsed';

export function startMainBridge(runtime: PageRuntime): void {
  const host = new HostLine(Window.Main, runtime);
  let titleBar: TitleBar | undefined;
  let language: string | undefined;

  function languageOfRun(): string | undefined {
    const code = host.sendSync(IpcI18nEvent.getLanguage)?.code;
    // The page reads it there: each question to the host holds up the start.
    if (code) document.documentElement.lang = code;
    return code;
  }

  function renderTopBar(): void {
    // The first rendering follows the parsing anyway.
    if (document.readyState === 'loading') return;
    language ??= languageOfRun();
    const earlier = titleBar;
    titleBar = new TitleBar(runtime.window, language, runtime.platform);
    titleBar.attachTo(document);
    if (earlier) titleBar.takeOver(earlier);
    earlier?.dispose();
    host.invoke(IpcTopBarEvent.debuggingState).then(
      (isDebugging) => {
        if (titleBar) titleBar.isDebugging = isDebugging;
      },
      // The label stays as it was.
      () => {},
    );
  }

  const updateTitle = (title: string) => titleBar?.setTitle(title);

  host.on(IpcTopBarEvent.renderTopBar, renderTopBar);
  host.on(IpcTopBarEvent.updateTitle, updateTitle);
  host.on(IpcProgressEvent.applicationProgress, (percent) => titleBar?.setProgress(percent));
  // Listening before any script of the page does, an open menu has the keys to itself.
  addEventListener('keydown', (event) => titleBar?.menu.handleKey(event), true);
  // The page applies its settings only when all its scripts have come. A dark window would shine until then.
  themeFromSettings(host);
  // The window has no frame: it must be movable and closable even if the page's own start fails.
  whenParsed(renderTopBar);

  const bridge: MainBridge = { ...messengerMembers(host, runtime), renderTopBar, updateTitle };
  runtime.expose(HOST_BRIDGE_GLOBAL, bridge);
  runtime.expose(RPC_LINK_GLOBAL, createRpcLink(host, RPC_CHANNEL.DEFAULT));
}
