import type { Size } from '../../../api';
import { EVENT_MASK } from './XConnection';
import type { XWindow } from './XWindow';

const INPUT_ONLY = 2;
const EDGE = 4;
const CORNER = 8;

/** In the manager's order of directions: column and row of a 3 x 3 grid, and the glyph in the cursor font. */
const HANDLES = [
  [0, 0, 134],
  [1, 0, 138],
  [2, 0, 136],
  [2, 1, 96],
  [2, 2, 14],
  [1, 2, 16],
  [0, 2, 12],
  [0, 1, 70],
] as const;

/** Invisible strips along a frameless window's edges; a press on one has the window manager resize the window. */
export class ResizeEdges {
  private readonly ids: number[];

  constructor(private readonly window: XWindow) {
    const { x } = window;
    const font = x.newId();
    const cursor = x.newId();
    x.tell('OpenFont', font, 'cursor');
    this.ids = HANDLES.map(([, , glyph]) => {
      const id = x.newId();
      x.tell('CreateWindow', id, window.id, 0, 0, 1, 1, 0, 0, INPUT_ONLY, 0, { eventMask: EVENT_MASK.buttonPress });
      x.tell(
        'CreateGlyphCursor',
        cursor,
        font,
        font,
        glyph,
        glyph + 1,
        { R: 0, G: 0, B: 0 },
        { R: 0xffff, G: 0xffff, B: 0xffff },
      );
      x.tell('ChangeWindowAttributes', id, { cursor });
      x.tell('FreeCursor', cursor);
      return id;
    });
    x.tell('CloseFont', font);
    window.listen(
      x.on('buttonPressed', (id, { button, rootX, rootY }) => {
        const direction = this.ids.indexOf(id);
        if (direction < 0 || button !== 1) return;
        x.tell('UngrabPointer', 0);
        x.askManager(window.id, '_NET_WM_MOVERESIZE', rootX, rootY, direction, button, 1);
      }),
    );
  }

  /** Also lifts them above any view. Without a size they are taken away, as for a maximised window. */
  layOut(size: Size | undefined): void {
    const { x, desktop } = this.window;
    for (const [index, [column, row]] of HANDLES.entries()) {
      const id = this.ids[index];
      if (!size) {
        x.tell('UnmapWindow', id);
        continue;
      }
      const corner = Math.round(CORNER * desktop.scale);
      const depth = column === 1 || row === 1 ? Math.round(EDGE * desktop.scale) : corner;
      const span = (place: number, length: number) =>
        place === 1 ? [corner, Math.max(1, length - 2 * corner)] : [place === 0 ? 0 : length - depth, depth];
      const [left, width] = span(column, size.width);
      const [top, height] = span(row, size.height);
      x.tell('ConfigureWindow', id, { x: left, y: top, width, height, stackMode: 0 });
      x.tell('MapWindow', id);
    }
  }
}
