import { fitTiles } from './fitTiles';

/** The same as the list's gap in the sheet. */
const GAP_PX = 8;

/** Makes the tiles of a list as large as they can be together, and follows the size of the list. */
export class TileLayout {
  private size = { width: 0, height: 0 };
  private count = 0;
  private readonly observer = new ResizeObserver(([entry]) => {
    const { inlineSize: width = 0, blockSize: height = 0 } = entry?.borderBoxSize[0] ?? {};
    this.size = { width, height };
    this.apply();
  });

  constructor(private readonly list: HTMLElement) {
    // Of the default box, the content, nothing may be left between the paddings: then it changes no more.
    this.observer.observe(list, { box: 'border-box' });
  }

  fit(count: number): void {
    this.count = count;
    this.apply();
  }

  stop(): void {
    this.observer.disconnect();
  }

  private apply(): void {
    const { tileWidth, tileHeight, sideSpace } = fitTiles(this.count, { ...this.size, gap: GAP_PX });
    this.list.style.setProperty('--tile-width', `${tileWidth}px`);
    this.list.style.setProperty('--tile-height', `${tileHeight}px`);
    this.list.style.paddingInline = `${sideSpace}px`;
  }
}
