import { randomInt } from 'node:crypto';
import type { Capture, CaptureSource, Display, Off } from '../../../api';
import { ignore } from '../../../common/promises';
import type { Engine, Page } from '../../engine/Engine';
import { readDisplays } from '../readDisplays';
import type { Opened, WindowSystem } from '../WindowSystem';
import { CAPTURE_SWITCH, hideSharingBar, listSources, offerSource } from './capture';
import { catchWindow, openBareWindow } from './catchWindow';
import { X11Surface } from './X11Surface';
import { X11ViewSurface } from './X11ViewSurface';
import { EVENT_MASK, XConnection } from './XConnection';
import type { XDesktop } from './XWindow';

/** The browser hears of a changed screen at the same moment as the host. */
const DISPLAYS_SETTLE_MS = 500;

/** Frameless windows that can hide, and views inside them. */
export class X11WindowSystem implements WindowSystem {
  readonly isHeadless = false;
  /** By chance, so that two applications on one display do not catch each other's windows. */
  private readonly oddSize = { width: randomInt(601, 799), height: randomInt(401, 599) };
  private turn: Promise<unknown> = Promise.resolve();
  private displaysTimer: NodeJS.Timeout | undefined;

  private constructor(private readonly desktop: XDesktop) {}

  static async connect(display: string, appName: string): Promise<X11WindowSystem> {
    const x = await XConnection.open(display);
    x.tell('ChangeWindowAttributes', x.root, {
      eventMask: EVENT_MASK.structure | EVENT_MASK.substructure | EVENT_MASK.property,
    });
    const [resources, manager, screenSize] = await Promise.all([
      x.property(x.root, 'RESOURCE_MANAGER'),
      x.numbers(x.root, '_NET_SUPPORTING_WM_CHECK'),
      x.boundsOf(x.root),
    ]);
    const scale = Math.max(1, Number(/^Xft\.dpi:\s*([\d.]+)/m.exec(String(resources))?.[1] ?? 96) / 96);
    return new X11WindowSystem({ x, scale, screenSize, displays: [], appName, hasManager: manager.length > 0 });
  }

  switches(isApplications: boolean): string[] {
    return [
      '--ozone-platform=x11',
      // Else the browser writes the address of the link under the pointer over the page's lower edge.
      '--kiosk',
      `--window-size=${this.oddSize.width},${this.oddSize.height}`,
      // Both sides must turn CSS pixels into device pixels alike.
      `--force-device-scale-factor=${this.desktop.scale}`,
      ...(isApplications ? [CAPTURE_SWITCH] : []),
    ];
  }

  async prepare(engine: Engine): Promise<void> {
    const { desktop } = this;
    const { x } = desktop;
    const read = async () => {
      [desktop.displays, desktop.screenSize] = await Promise.all([readDisplays(engine), x.boundsOf(x.root)]);
      x.emit('displaysRead');
    };
    const readSoon = () => {
      clearTimeout(this.displaysTimer);
      this.displaysTimer = setTimeout(() => read().catch(ignore), DISPLAYS_SETTLE_MS);
    };
    x.on('configured', (window) => window === x.root && readSoon());
    x.on('property', (_, atom) => atom === x.atoms._NET_WORKAREA && readSoon());
    hideSharingBar(x);
    await read();
  }

  displays(): Display[] {
    return this.desktop.displays;
  }

  async open(engine: Engine, isWindow: boolean): Promise<Opened> {
    const catching = this.turn.then(() => catchWindow(this.desktop, engine, this.oddSize, isWindow));
    this.turn = catching.catch(ignore);
    const [page, window] = await catching;
    return {
      page,
      asWindow: (contents, options, bounds) => new X11Surface(window, contents, options, bounds),
      asView: (contents) => new X11ViewSurface(window, contents),
    };
  }

  openFramed(engine: Engine): Promise<Page> {
    // In turn: it has the size by which a new window of ours is known.
    const opening = this.turn.then(() => openBareWindow(engine));
    this.turn = opening.catch(ignore);
    return opening;
  }

  captureSources(options: Parameters<Capture['sources']>[0]): Promise<CaptureSource[]> {
    return listSources(this.desktop, options);
  }

  offerForCapture(source: CaptureSource): Promise<Off> {
    return offerSource(this.desktop.x, source);
  }

  close(): void {
    clearTimeout(this.displaysTimer);
    this.desktop.x.close();
  }
}
