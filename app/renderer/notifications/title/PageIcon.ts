const DEFAULT_SIDE = 32;

/** The page's icon. It only ever shows its own picture: counts are painted by the host, on tray and task bar. */
export class PageIcon {
  private readonly links = this.getIcons();
  private picture?: string;

  constructor() {
    const address = this.links.at(-1)?.getAttribute('href');
    if (!address) {
      this.iconReady();
      return;
    }
    const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src: address });
    // Painting it takes as long as a frame, and nothing waits for it.
    image.onload = () => requestIdleCallback(() => this.iconReady(image));
  }

  iconReset(): void {
    const { picture } = this;
    for (const link of this.links) if (picture && link.href !== picture) link.href = picture;
  }

  private getIcons(): HTMLLinkElement[] {
    const links = [...document.head.querySelectorAll<HTMLLinkElement>('link[rel~="icon" i]')];
    if (links.length === 0) {
      links.push(document.head.appendChild(Object.assign(document.createElement('link'), { rel: 'icon' })));
    }
    for (const link of links) link.type = 'image/png';
    return links;
  }

  private iconReady(image?: HTMLImageElement): void {
    const [width, height] = [image?.width || DEFAULT_SIDE, image?.height || DEFAULT_SIDE];
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    // Kept in memory: reading a canvas back from the graphics process would hold up the start.
    if (image) canvas.getContext('2d', { willReadFrequently: true })?.drawImage(image, 0, 0, width, height);
    this.picture = canvas.toDataURL('image/png');
    this.iconReset();
  }
}
