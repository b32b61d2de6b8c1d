import type { Container } from '../container';
import { findHostBridge } from '../HostBridge';
import { AppTarget, ArchTarget, type BundleTarget, TYPES } from './targets';

function processOf(bundle: BundleTarget): { platform?: string; arch?: string } | undefined {
  return bundle === 'main' ? globalThis.process : findHostBridge()?.process;
}

function platformOfBrowser(): string {
  if (navigator.userAgent.includes('Windows')) return 'win32';
  return navigator.userAgent.includes('Mac OS') ? 'darwin' : 'linux';
}

/** Nothing on a page whose bridge does not tell the platform. */
export function getPlatform(container: Container): string | undefined {
  if (container.get(TYPES.AppTarget) === AppTarget.WEB) return platformOfBrowser();
  return processOf(container.get(TYPES.BundleTarget))?.platform;
}

export function getArch(container: Container): string | undefined {
  const bundle = container.get(TYPES.BundleTarget);
  if (bundle === 'web' && container.get(TYPES.AppTarget) === AppTarget.WEB) return ArchTarget.X64;
  return processOf(bundle)?.arch;
}

/** Binds the four targets of a desktop script of the given kind. */
export function bindTargets(container: Container, bundle: BundleTarget): void {
  container.bind(TYPES.AppTarget).toConstant(AppTarget.DESKTOP);
  container.bind(TYPES.BundleTarget).toConstant(bundle);
  container.bind(TYPES.PlatformTarget).toComputed(getPlatform);
  container.bind(TYPES.ArchTarget).toComputed(getArch);
}
