/*
 * Fits a picture into a holder and lays a square selection over it. Drags, handled by cropperjs,
 * and keys, handled here, both arrive as `change` events, which `keepInside` lets pass, corrects
 * or cancels. Positions are in displayed pixels from the picture's top left corner, and `cut`
 * converts them to the size of the output.
 */
import { takeFocus } from '../focus';
import 'cropperjs';
import type { CropperSelection } from 'cropperjs';
import template from './cropBox.hbs';
import './cropBox.css';

const SMALLEST_SIDE_PX = 24;
const KEY_STEP_PX = 8;
const COVERAGE = 0.8;
/** Sizes are fractions of pixels, and a box at the edge must not count as outside. */
const ROUNDING_PX = 0.01;

/**
 * Growing by two steps while moving back by one keeps the centre in place. With steps of 8 pixels,
 * '+' turns a box at 50 with side 100 into one at 42 with side 116, and the centre stays at 100.
 */
const KEY_MOVES: Record<string, [right: number, down: number, growth: number]> = {
  ArrowLeft: [-1, 0, 0],
  ArrowRight: [1, 0, 0],
  ArrowUp: [0, -1, 0],
  ArrowDown: [0, 1, 0],
  '+': [-1, -1, 2],
  '=': [-1, -1, 2],
  '-': [1, 1, -2],
};

type BoxChange = CustomEvent<{ x: number; y: number; width: number }>;

const within = (value: number, most: number) => Math.max(0, Math.min(most, value));

/** A square that the user moves and sizes over a picture, and that never leaves it. */
export class CropBox {
  private readonly selection: CropperSelection;
  private readonly width: number;
  private readonly height: number;

  /** `holder` is in the page and `picture` has loaded. */
  constructor(
    holder: HTMLElement,
    private readonly picture: HTMLImageElement,
  ) {
    // The smaller ratio lets both sides fit: a picture of 800 by 400 in a holder of 400 by 300
    // gets the scale 0.5 and is shown at 400 by 200. A small picture is enlarged.
    const scale = Math.min(holder.clientWidth / picture.naturalWidth, holder.clientHeight / picture.naturalHeight);
    this.width = picture.naturalWidth * scale;
    this.height = picture.naturalHeight * scale;

    holder.innerHTML = template();
    const canvas = holder.firstElementChild as HTMLElement;
    Object.assign(canvas.style, { width: `${this.width}px`, height: `${this.height}px` });
    canvas.prepend(picture);
    this.selection = holder.querySelector('cropper-selection') as CropperSelection;
    this.selection.addEventListener('change', (event) => this.keepInside(event as BoxChange));
    this.selection.addEventListener('keydown', (event) => this.handleKey(event));

    const side = Math.min(this.width, this.height) * COVERAGE;
    // The listeners are already in place, so the first box is checked like later ones. On a
    // picture shown at 400 by 200 it has side 160 and starts at 120, 20.
    this.selection.$change((this.width - side) / 2, (this.height - side) / 2, side, side);
    takeFocus(this.selection);
  }

  cut(sidePx: number): HTMLCanvasElement {
    const { x, y, width } = this.selection;
    const scale = sidePx / width;
    const canvas = Object.assign(document.createElement('canvas'), { width: sidePx, height: sidePx });
    const context = canvas.getContext('2d') as CanvasRenderingContext2D;
    context.imageSmoothingQuality = 'high';
    // Draws the whole picture shifted and scaled so that the selection fills the canvas; the rest
    // falls outside. For a box at 50 with side 100 and an output of 200, the scale is 2 and the
    // picture starts at -100. The source is the loaded image, so its full resolution is used.
    context.drawImage(this.picture, -x * scale, -y * scale, this.width * scale, this.height * scale);
    return canvas;
  }

  private keepInside(event: BoxChange): void {
    const { x, y, width: side } = event.detail;
    const room = Math.min(this.width, this.height);
    const [left, top] = [within(x, this.width - side), within(y, this.height - side)];
    // A picture shown less than 48 pixels on its shorter side lowers the limit to half that side,
    // so that a box can still shrink.
    const hasGoodSize = side <= room + ROUNDING_PX && side >= Math.min(SMALLEST_SIDE_PX, room / 2);
    if (hasGoodSize && Math.abs(left - x) + Math.abs(top - y) < ROUNDING_PX) return;
    // A bad size is refused outright. A good size in a bad place is moved: with a width of 400 and
    // side 100, an x of 330 becomes 300. That second change comes back through this method and
    // passes, being inside.
    event.preventDefault();
    // A quick drag ends at the edge, not at the last step before it.
    if (hasGoodSize) this.selection.$change(left, top, side, side);
  }

  private handleKey(event: KeyboardEvent): void {
    const move = KEY_MOVES[event.key]?.map((steps) => steps * KEY_STEP_PX);
    // Other keys keep their usual effect, so Tab still leaves the box.
    if (!move) return;
    event.preventDefault();
    const [right = 0, down = 0, growth = 0] = move;
    const { x, y, width } = this.selection;
    this.selection.$change(x + right, y + down, width + growth, width + growth);
  }
}
