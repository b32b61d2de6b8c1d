import type { ScrollPosition } from '../scrolling/ScrollPosition';

const STICKY = 'dialog-message--at-edge';
/** The view may be ahead of the page by a frame or two. */
const REACH_PX = 150;
const BLOCKS_BELOW = 2;

/** It may begin the next day. */
const blockAfter = (block: Element) =>
  block.nextElementSibling ?? block.closest('.chat-block')?.nextElementSibling?.querySelector('.dialog-message');

/**
 * A block's avatar stays in sight for as long as any of its messages does. Only near the view's lower edge it has to stick
 * for that: each one that may do so is painted apart, and so is all that follows it, which costs every frame of a scroll.
 */
export class StickyAvatars {
  private blocks = new Set<Element>();

  follow({ seen, viewHeight }: ScrollPosition): void {
    const near = seen.filter(({ bottom }) => bottom > viewHeight - REACH_PX);
    const blocks = new Set(near.flatMap(({ el }) => el.closest('.dialog-message') ?? []));
    let last = [...blocks].at(-1);
    for (let below = 0; last && below < BLOCKS_BELOW; below++) {
      last = blockAfter(last) ?? undefined;
      if (last) blocks.add(last);
    }
    for (const block of this.blocks) if (!blocks.has(block)) block.classList.remove(STICKY);
    for (const block of blocks) if (!this.blocks.has(block)) block.classList.add(STICKY);
    this.blocks = blocks;
  }
}
