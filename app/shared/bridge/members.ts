/*
 * Assembles the ready-made members that bridge scripts offer to pages. Apart from `ipc`, they call
 * the host line directly, so their channels need not be on the list that `createIpc` consults.
 */
import { IpcEntryEvent, IpcPersistentStorageEvent, IpcPlatformEvent } from '../channels';
import type { HostBridge, MainBridge } from '../HostBridge';
import { PersistentStorage } from '../records/settings';
import { createIpc } from './createIpc';
import type { HostLine } from './HostLine';

export function captureMembers(host: HostLine): Pick<HostBridge, 'captureSources' | 'screen'> {
  return {
    captureSources: { getSources: (options) => host.invoke(IpcPlatformEvent.getCaptureSources, options) },
    screen: { getPrimaryDisplay: () => host.sendSync(IpcPlatformEvent.getPrimaryDisplay) },
  };
}

/** The messenger page's bridge without its title bar. */
export function messengerMembers(
  host: HostLine,
  { arch, platform }: { arch: string; platform: string },
): Omit<MainBridge, 'renderTopBar' | 'updateTitle'> {
  return {
    process: { arch, platform, type: 'renderer' },
    ipc: createIpc(host),
    ...captureMembers(host),
    persistentStorage: {
      // Blocks the page until the host answers, and undefined may also mean that the call failed.
      // Writing takes another channel, which sends the address without waiting for a result.
      getServer: () =>
        host.sendSync(IpcPersistentStorageEvent.getValue, PersistentStorage.APP_SERVER_ADDRESS) as string | undefined,
      setServer: (address) => host.send(IpcEntryEvent.changeServer, address),
    },
  };
}
