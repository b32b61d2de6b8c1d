import { RuntimeStartError } from '../../api';
import { messageOf } from '../../common/promises';
import type { ChromiumRuntimeOptions } from '../options';
import { PlainWindowSystem } from './PlainWindowSystem';
import type { WindowSystem } from './WindowSystem';
import { X11WindowSystem } from './x11/X11WindowSystem';

export async function chooseWindowSystem(options: ChromiumRuntimeOptions, appName: string): Promise<WindowSystem> {
  const { headless, plainWindows, display = process.env.DISPLAY } = options;
  if (headless) return new PlainWindowSystem('headless');
  if (process.platform !== 'linux') return new PlainWindowSystem('other');
  if (!display) {
    if (process.env.WAYLAND_DISPLAY) return new PlainWindowSystem('wayland', ['--ozone-platform=wayland']);
    throw new RuntimeStartError('There is no display to open a window on: DISPLAY is not set.');
  }
  if (plainWindows) return new PlainWindowSystem('other', ['--ozone-platform=x11', `--display=${display}`]);
  return X11WindowSystem.connect(display, appName).catch((error) => {
    throw new RuntimeStartError(`The display ${display} cannot be opened (${messageOf(error)}).`);
  });
}
