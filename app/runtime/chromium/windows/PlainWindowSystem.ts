import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { CaptureSource, Display, Off, Rect } from '../../api';
import { ignore } from '../../common/promises';
import type { Engine, Page } from '../engine/Engine';
import { type PlainDesktop, PlainSurface, PlainViewSurface } from './PlainSurface';
import { readDisplays } from './readDisplays';
import type { Opened, WindowSystem } from './WindowSystem';

const VIEW_BOUNDS: Rect = { x: 0, y: 0, width: 800, height: 600 };

/** No screen at all, or a desktop other than X11. */
export class PlainWindowSystem implements WindowSystem {
  readonly isHeadless: boolean;
  private known: Display[] = [];

  constructor(
    private readonly desktop: PlainDesktop,
    private readonly desktopSwitches: string[] = [],
  ) {
    this.isHeadless = desktop === 'headless';
  }

  switches(): string[] {
    return this.isHeadless ? ['--headless', '--screen-info={1920x1200}', '--mute-audio'] : this.desktopSwitches;
  }

  async prepare(engine: Engine): Promise<void> {
    this.known = await readDisplays(engine);
  }

  displays(): Display[] {
    return this.known;
  }

  async open(engine: Engine): Promise<Opened> {
    const page = await this.openFramed(engine);
    const { windowId } = await engine.browser.send('Browser.getWindowForTarget', { targetId: page.targetId });
    return {
      page,
      asWindow: (contents, { frame }, bounds) =>
        new PlainSurface(contents, windowId, bounds, this.desktop, frame !== false),
      asView: (contents) =>
        new PlainViewSurface(new PlainSurface(contents, windowId, VIEW_BOUNDS, this.desktop, false)),
    };
  }

  openFramed(engine: Engine): Promise<Page> {
    return engine.openPage(() => this.requestWindow(engine));
  }

  private requestWindow({ browser, program, folder }: Engine): Promise<unknown> {
    if (this.isHeadless) return browser.send('Target.createTarget', { url: 'about:blank', newWindow: true });
    // Only the command line opens a window without tabs; this second start hands it to the running browser and ends.
    const args = [`--user-data-dir=${folder}`, '--test-type', '--app=data:text/html,'];
    return promisify(execFile)(program, process.getuid?.() === 0 ? [...args, '--no-sandbox'] : args);
  }

  /** Other programs' windows and the screen's picture are out of reach here; the browser asks which to share. */
  async captureSources({ types }: { types: string[] }): Promise<CaptureSource[]> {
    return (types.includes('screen') ? this.known : []).map(({ id }, index) => ({
      id: `screen:${index}:0`,
      name: this.known.length > 1 ? `Screen ${index + 1}` : 'Entire screen',
      displayId: String(id),
      thumbnail: { png: new Uint8Array() },
    }));
  }

  async offerForCapture(): Promise<Off> {
    return ignore;
  }

  close = ignore;
}
