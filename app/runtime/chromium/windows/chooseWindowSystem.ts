import { RuntimeStartError } from '../../api';
import type { ChromiumRuntimeOptions } from '../options';
import { PlainWindowSystem } from './PlainWindowSystem';
import type { WindowSystem } from './WindowSystem';

export async function chooseWindowSystem(options: ChromiumRuntimeOptions, _appName: string): Promise<WindowSystem> {
  if (options.headless) return new PlainWindowSystem(true);
  if (process.platform === 'linux' && !process.env.DISPLAY && !process.env.WAYLAND_DISPLAY) {
    throw new RuntimeStartError('There is no display to open a window on: DISPLAY is not set.');
  }
  return new PlainWindowSystem(false);
}
