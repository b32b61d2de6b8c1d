import { afterEach, expect, test, vi } from 'vitest';
import { Container } from '../container';
import { type BundleTarget, bindTargets, TYPES } from '.';

afterEach(() => vi.unstubAllGlobals());

test.each<[BundleTarget, object, (string | undefined)[]]>([
  ['main', { process: { platform: 'darwin', arch: 'ia32' } }, [process.platform, process.arch]],
  ['web', { process: { platform: 'darwin', arch: 'ia32' } }, ['darwin', 'ia32']],
  ['renderer', { process: { platform: 'win32' } }, ['win32', undefined]],
  ['renderer', {}, [undefined, undefined]],
])('a "%s" script beside the bridge %j finds %j', (bundle, bridge, expected) => {
  vi.stubGlobal('hostBridge', bridge);
  const container = new Container();
  bindTargets(container, bundle);
  expect([container.get(TYPES.PlatformTarget), container.get(TYPES.ArchTarget)]).toEqual(expected);
});
