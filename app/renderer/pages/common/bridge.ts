import { IpcI18nEvent } from '../../../shared/channels/names';
import { findHostBridge, type HostBridge } from '../../../shared/HostBridge';

/** A member that this page's bridge script is known to give. */
export function bridgeMember<Name extends keyof HostBridge>(name: Name): HostBridge[Name] {
  const member = findHostBridge()?.[name];
  if (!member) throw new Error(`The page's bridge has no "${name}"`);
  return member;
}

export function translate(key: string): string {
  return bridgeMember('ipc').sendSync(IpcI18nEvent.getTranslation, key) ?? key;
}
