import { identifier } from '../container';
import type { Logger } from '../logging/Logger';

export enum AppTarget {
  DESKTOP = 'desktop',
  WEB = 'web',
}

/** The host process, a small page, or a page built like a web page (the messenger). */
export type BundleTarget = 'main' | 'renderer' | 'web';

export enum ArchTarget {
  IA32 = 'ia32',
  X64 = 'x64',
  ARM64 = 'arm64',
}

/** The identifiers that every container binds. The host's table spreads these and adds its services. */
export const TYPES = {
  AppTarget: identifier<AppTarget>('AppTarget'),
  BundleTarget: identifier<BundleTarget>('BundleTarget'),
  PlatformTarget: identifier<string | undefined>('PlatformTarget'),
  ArchTarget: identifier<string | undefined>('ArchTarget'),
  Logger: identifier<Logger>('Logger'),
} as const;
