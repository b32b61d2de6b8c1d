/*
 * Puts a bridge and an RPC link on globalThis, both running over one HostLine to a FakeHost in the
 * same page. The settings object and the map of temporary values are created first, and handlers
 * that read and write them are registered before the line is made and the globals are published.
 * The returned host carries those same objects, so a caller sees what the page stored and can
 * change what it will read next. Code that looks up the globals has to run between the
 * installation and uninstall.
 */
import { createRpcLink, HostLine, messengerMembers } from '../../../../shared/bridge';
import {
  IpcAutoLaunchEvent,
  IpcAutoLoginEvent,
  IpcEntryEvent,
  IpcI18nEvent,
  IpcPersistentStorageEvent,
  IpcPlatformEvent,
  IpcTemporaryStorageEvent,
} from '../../../../shared/channels';
import { HOST_BRIDGE_GLOBAL, type MainBridge } from '../../../../shared/HostBridge';
import { LANGUAGES, type Settings, Theme, Window } from '../../../../shared/records';
import { RPC_CHANNEL, RPC_LINK_GLOBAL } from '../../../../shared/rpc';
import { FakeHost } from './FakeHost';

export interface FakeHostOptions {
  server?: string;
  language?: 'ru' | 'en';
  settings?: Partial<Settings>;
  platform?: string;
  arch?: string;
}

export interface InstalledFakeHost extends FakeHost {
  readonly settings: Partial<Settings>;
  readonly temporaryValues: Map<string, unknown>;
  /** What the page asked of the title bar. */
  readonly titleBar: { renderings: number; title?: string };
  uninstall(): void;
}

function serveSettings(host: FakeHost, settings: Partial<Settings>): void {
  host.answer(IpcPersistentStorageEvent.getValue, (key) => Reflect.get(settings, key));
  host.answer(IpcPersistentStorageEvent.setValue, (key, value) => void Reflect.set(settings, key, value));
  // Settings passed in may blank the language; the first entry of LANGUAGES then answers.
  host.answer(IpcI18nEvent.getLanguage, () => settings.APP_LANGUAGE ?? LANGUAGES[0]);
  host.answer(IpcEntryEvent.changeServer, (address) => {
    settings.APP_SERVER_ADDRESS = address;
    // The address is already stored when the page hears of it, and the microtask lets the
    // synchronous code that asked for the change finish first.
    queueMicrotask(() => host.emit(IpcEntryEvent.setUpdateSettings, address));
  });
}

function serveTemporaryValues(host: FakeHost, values: Map<string, unknown>): void {
  host.answer(IpcTemporaryStorageEvent.getValue, (key) => values.get(key));
  // Map.set returns the map, so the chained get answers with the value just stored.
  host.answer(IpcTemporaryStorageEvent.setValue, (key, value) => values.set(key, value).get(key));
  host.answer(IpcTemporaryStorageEvent.removeValue, (key) => {
    values.delete(key);
    return true;
  });
}

/** Gives this page the messenger's real bridge, with an in-page host behind it. For tests and the gallery. */
export function installFakeHost(options: FakeHostOptions = {}): InstalledFakeHost {
  const { server = 'https://im.example', language = 'en', platform = 'linux', arch = 'x64' } = options;
  const host = new FakeHost(Window.Main);
  // The caller's settings are spread last and win over the defaults: passing only
  // APP_SERVER_ADDRESS changes that address and leaves APP_DEFAULT_SERVER_ADDRESS equal to the
  // server option.
  const settings: Partial<Settings> = {
    APP_SERVER_ADDRESS: server,
    APP_DEFAULT_SERVER_ADDRESS: server,
    APP_LANGUAGE: LANGUAGES.find(({ code }) => code === language),
    APP_THEME: Theme.Classic,
    APP_HAS_USER_EVER_LOGGED_IN: false,
    ...options.settings,
  };
  const temporaryValues = new Map<string, unknown>();
  serveSettings(host, settings);
  serveTemporaryValues(host, temporaryValues);
  host.answer(IpcPlatformEvent.isEncryptionAvailable, () => false);
  host.answer(IpcPlatformEvent.paintDrawing, atob);
  host.answer(IpcAutoLoginEvent.getAllAvailableMethods, () => []);
  host.answer(IpcAutoLoginEvent.getAllMethodErrors, () => []);
  host.answer(IpcAutoLoginEvent.useMethodByKey, () => true);
  host.answer(IpcAutoLaunchEvent.getIsAutoLaunchEnabled, () => false);

  const line = new HostLine(host.page, host.transport);
  const titleBar: InstalledFakeHost['titleBar'] = { renderings: 0 };
  const bridge: MainBridge = {
    ...messengerMembers(line, { arch, platform }),
    renderTopBar: () => void titleBar.renderings++,
    updateTitle: (title) => void Object.assign(titleBar, { title }),
  };
  Reflect.set(globalThis, HOST_BRIDGE_GLOBAL, bridge);
  Reflect.set(globalThis, RPC_LINK_GLOBAL, createRpcLink(line, RPC_CHANNEL.DEFAULT));

  function uninstall(): void {
    Reflect.deleteProperty(globalThis, HOST_BRIDGE_GLOBAL);
    Reflect.deleteProperty(globalThis, RPC_LINK_GLOBAL);
  }
  // Object.assign extends the FakeHost itself, so its methods and the handlers registered above
  // stay in place.
  return Object.assign(host, { settings, temporaryValues, titleBar, uninstall });
}
