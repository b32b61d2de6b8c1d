import { config } from '../config';
import { LocalStorageVeskoConfig } from '../consts';
import { localStorageManager } from '../storage';

/** The conference service as the server describes it; `stun` and `turn` are base64 text. */
export interface VeskoInfo {
  applicationId?: string;
  url?: string;
  applicationToken?: string;
  socketUrl?: string;
  applicationPhoneNumber?: string;
  stun?: string | null;
  turn?: string | null;
}

interface StoredVeskoConfig {
  veskoApplicationId?: string;
  veskoUrl?: string;
  veskoApplicationToken?: string;
  veskoSocketUrl?: string;
  applicationPhoneNumber?: string;
  stunServer: string | null;
  turnServer: string | null;
}

export interface VeskoConfig extends Omit<StoredVeskoConfig, 'turnServer'> {
  /** Address, user name and credential. */
  turnServer: string[] | null;
}

const read = () => localStorageManager.getRecord<StoredVeskoConfig>(LocalStorageVeskoConfig) ?? {};

export function storeDefaultVeskoConfig(): void {
  if (Object.keys(read()).length === 0) resetVeskoConfig();
}

export function resetVeskoConfig(): void {
  storeVeskoConfig({
    applicationId: config.veskoApplicationId,
    url: config.veskoUrl,
    socketUrl: config.veskoSocketUrl,
  });
}

export function storeVeskoConfig(info: VeskoInfo): void {
  localStorageManager.setAsJson(LocalStorageVeskoConfig, {
    veskoApplicationId: info.applicationId,
    veskoUrl: info.url,
    veskoApplicationToken: info.applicationToken,
    veskoSocketUrl: info.socketUrl,
    applicationPhoneNumber: info.applicationPhoneNumber,
    stunServer: info.stun ?? null,
    turnServer: info.turn ?? null,
  } satisfies StoredVeskoConfig);
}

export function readVeskoConfig(): VeskoConfig {
  const stored = read();
  return {
    ...stored,
    stunServer: decode(stored.stunServer),
    turnServer: decode(stored.turnServer)?.split(' ') ?? null,
  };
}

function decode(base64: string | null | undefined): string | null {
  try {
    return base64 ? atob(base64) : null;
  } catch {
    // A call can often do without a relay; it can't do without its configuration.
    return null;
  }
}
