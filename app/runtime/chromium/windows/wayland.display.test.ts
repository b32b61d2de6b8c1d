import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { nextEvent } from '../../common/Emitter';
import { COLOR } from '../../testing/displayTrial';
import { startTrial } from '../../testing/trialRuntime';
import { userAtDisplay } from '../../testing/userAtDisplay';
import { startVirtualDisplay } from '../../testing/virtualDisplay';
import type { PlainSurface } from './PlainSurface';

/** The compositor fills a virtual X display, through which the test sees it; the runtime knows only its socket. */
async function sitAtWayland() {
  const display = await startVirtualDisplay();
  const user = await userAtDisplay(display.name);
  const folder = mkdtempSync(join(tmpdir(), 'nerlo-wayland-'));
  const args = ['--backend=x11-backend.so', '--use-pixman', '--no-config', '--width=1440', '--height=870'];
  const compositor = spawn('weston', [...args, '--socket=trial'], {
    env: { ...process.env, DISPLAY: display.name, XDG_RUNTIME_DIR: folder },
    stdio: 'ignore',
  });
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    compositor.kill();
    user.leave();
    await display.stop();
    rmSync(folder, { recursive: true, force: true });
  });
  await expect.poll(() => existsSync(join(folder, 'trial'))).toBe(true);
  vi.stubEnv('DISPLAY', undefined);
  vi.stubEnv('XDG_RUNTIME_DIR', folder);
  vi.stubEnv('WAYLAND_DISPLAY', 'trial');
  return user;
}

test('on Wayland a window that has painted behind a splash is seen when it is shown', async () => {
  const user = await sitAtWayland();
  const files = { 'pages/red.html': `<!doctype html><body style="background: ${COLOR.red}">` };
  const trial = await startTrial({ headless: false, files });
  onTestFinished(() => trial.end());
  const window = await trial.runtime.windows.create({ bounds: { width: 1200, height: 700 } });
  const splash = await trial.open('red.html', { bounds: { width: 1200, height: 700 } });
  splash.show();
  await expect.poll(() => user.colorAt(600, 400)).toBe(COLOR.red);
  await Promise.all([nextEvent(window, 'readyToShow'), window.contents.load(trial.runtime.app.pageUrl('red.html'))]);
  await (window.surface as PlainSurface).settled;

  splash.destroy();
  window.show();
  await window.contents.call((color) => void document.body.style.setProperty('background', color), COLOR.green);

  await expect.poll(() => user.colorAt(600, 400)).toBe(COLOR.green);
});
