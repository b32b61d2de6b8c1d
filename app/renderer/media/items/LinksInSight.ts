import { honestLinkTexts, safeHref } from '../../core/helpers';
import type { LinkOfText } from './itemData';
import { mediaLinksTemplate } from './templates';

const LINKS_AT_ONCE = 20;

const drawn = ({ text, href }: LinkOfText) =>
  honestLinkTexts(text, href).map((shown) => ({ text: shown, href: safeHref(href) }));

/** The links of one item, drawn as one scrolls: a message may hold thousands. What was drawn once is so after each render. */
export class LinksInSight {
  private place?: Element;
  private links: readonly LinkOfText[] = [];
  private count = LINKS_AT_ONCE;
  private readonly watcher = new IntersectionObserver((entries) => {
    if (entries.at(-1)?.isIntersecting) this.add(this.count, this.count + LINKS_AT_ONCE);
  });

  render(place: Element, links: readonly LinkOfText[] = []): void {
    this.place = place;
    this.links = links;
    this.add(0, this.count);
  }

  remove(): void {
    this.watcher.disconnect();
  }

  private add(start: number, end: number): void {
    const { place, links, watcher } = this;
    watcher.disconnect();
    if (!place) return;
    this.count = end;
    place.insertAdjacentHTML('beforeend', mediaLinksTemplate({ links: links.slice(start, end).flatMap(drawn) }));
    // Some way before the end, so that nobody gets to see it.
    const late = place.children[place.children.length - LINKS_AT_ONCE / 2];
    if (end < links.length && late) watcher.observe(late);
  }
}
