import type { PageRuntime } from '../runtime/api/page';
import { createRpcLink, HostLine, messengerMembers } from '../shared/bridge';
import { IpcEntryEvent, IpcProgressEvent, IpcTopBarEvent } from '../shared/channels';
import { HOST_BRIDGE_GLOBAL, type MainBridge } from '../shared/HostBridge';
import { Window } from '../shared/records/windows';
import { RPC_CHANNEL, RPC_LINK_GLOBAL } from '../shared/rpc/protocol';
import { TitleBar } from './title-bar/TitleBar';
import { whenParsed } from './whenParsed';

export function startMainBridge(runtime: PageRuntime): void {
  const host = new HostLine(Window.Main, runtime);
  const members = messengerMembers(host, runtime);
  let titleBar: TitleBar | undefined;
  let language: string | undefined;
  /** For the page's first question, which its first scripts ask. Later it may be another. */
  let serverAtStart: string | undefined;

  /**
   * All in one, because each question to the host holds up the start. The page finds theme and language on its document,
   * and applies its own settings only when all its scripts have come: a dark window would shine until then.
   */
  function learnStartFacts(): string | undefined {
    const facts = host.sendSync(IpcEntryEvent.getStartFacts);
    if (!facts) return undefined;
    document.documentElement.dataset.theme = facts.theme;
    document.documentElement.lang = facts.language;
    serverAtStart = facts.server;
    return facts.language;
  }

  function getServer(): string | undefined {
    const known = serverAtStart;
    serverAtStart = undefined;
    return known ?? members.persistentStorage.getServer();
  }

  function renderTopBar(): void {
    // The first rendering follows the parsing anyway.
    if (document.readyState === 'loading') return;
    language ??= learnStartFacts();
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
  // The window has no frame: it must be movable and closable even if the page's own start fails.
  whenParsed(renderTopBar);

  const persistentStorage = { ...members.persistentStorage, getServer };
  const bridge: MainBridge = { ...members, persistentStorage, renderTopBar, updateTitle };
  runtime.expose(HOST_BRIDGE_GLOBAL, bridge);
  runtime.expose(RPC_LINK_GLOBAL, createRpcLink(host, RPC_CHANNEL.DEFAULT));
}
