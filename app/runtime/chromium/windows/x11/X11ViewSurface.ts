import type { Off, Rect } from '../../../api';
import { scaled } from '../../../common/geometry';
import type { Surface, ViewSurface } from '../../../common/Surface';
import type { ChromiumContents } from '../../pages/ChromiumContents';
import { X11Surface } from './X11Surface';
import type { XWindow } from './XWindow';

/** In case that it is shown right after its first picture. */
const PAINT_ON_MS = 3000;
const ABOVE = 0;
const BELOW = 1;

/** A browser window made the child of another. Its page is a top page, so no framing header can forbid it. */
export class X11ViewSurface implements ViewSurface {
  private parent: X11Surface | undefined;
  private leaveParent: Off | undefined;
  private bounds: Rect = { x: 0, y: 0, width: 800, height: 600 };
  /** A new view has its first picture before it is shown: an empty one is white. */
  private keepsPainting = true;

  constructor(
    private readonly window: XWindow,
    contents: ChromiumContents,
  ) {
    window.park(this.bounds, true);
    contents.once('painted', () => {
      const timer = setTimeout(() => this.rest(), PAINT_ON_MS);
      window.listen(() => clearTimeout(timer));
    });
    contents.agent.on('pressed', () => {
      if (this.parent) window.takeKeyboard();
      this.focus();
    });
    contents.once('destroyed', () => window.release());
  }

  moveTo(surface: Surface | undefined, under?: ViewSurface): void {
    const { window, bounds } = this;
    const parent = surface instanceof X11Surface ? surface : undefined;
    this.leaveParent?.();
    this.leaveParent = parent?.on('placed', ({ x, y }) =>
      window.x.tellPlace(window.id, { ...this.bounds, x: x + this.bounds.x, y: y + this.bounds.y }),
    );
    if (parent !== this.parent) {
      this.parent?.forgetView(window);
      window.moveInto(parent?.window, bounds);
    }
    this.parent = parent;
    if (!parent) return void this.rest();
    const place =
      under instanceof X11ViewSurface ? { sibling: under.window.id, stackMode: BELOW } : { stackMode: ABOVE };
    window.x.tell('ConfigureWindow', window.id, { ...bounds, ...place });
    window.x.tell('MapWindow', window.id);
    parent.liftEdges();
  }

  private rest(): void {
    this.keepsPainting = false;
    if (!this.parent) this.window.park(this.bounds, false);
  }

  focus(): void {
    this.parent?.passKeyboardTo(this.window);
  }

  setBounds(bounds: Rect): void {
    this.bounds = scaled(bounds, this.window.desktop.scale);
    if (this.parent) this.window.configure(this.bounds);
    else this.window.park(this.bounds, this.keepsPainting);
  }
}
