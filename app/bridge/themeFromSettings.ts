import type { HostLine } from '../shared/bridge';
import { IpcPersistentStorageEvent } from '../shared/channels';
import { type Language, PersistentStorage } from '../shared/records/settings';
import { whenParsed } from './whenParsed';

export function themeFromSettings(host: HostLine): void {
  whenParsed(() => {
    const theme = host.sendSync(IpcPersistentStorageEvent.getValue, PersistentStorage.APP_THEME);
    if (typeof theme === 'string') document.documentElement.dataset.theme = theme;
  });
}

/** For a page that names controls of its own and cannot ask the host for texts. */
export function languageFromSettings(host: HostLine): void {
  whenParsed(() => {
    const language = host.sendSync(IpcPersistentStorageEvent.getValue, PersistentStorage.APP_LANGUAGE);
    if (language) document.documentElement.lang = (language as Language).code;
  });
}
