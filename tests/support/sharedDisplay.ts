import { startVirtualDisplay, type VirtualDisplay } from '../../app/runtime/testing/virtualDisplay';

const displays = new Map<string, Promise<VirtualDisplay>>();

/** One of each size for all tests of this process: programs on it can be handed on. It stops when these have ended. */
export function sharedDisplay(size: { width: number; height: number }): Promise<VirtualDisplay> {
  const key = `${size.width}x${size.height}`;
  const display = displays.get(key) ?? startVirtualDisplay(size);
  displays.set(key, display);
  return display;
}

export async function stopSharedDisplays(): Promise<void> {
  await Promise.all([...displays.values()].map(async (display) => (await display).stop()));
}
