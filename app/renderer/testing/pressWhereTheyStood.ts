import $ from 'jquery';
import { expect } from 'vitest';

/** As quick hands do, who have aimed before anything could move. */
export async function pressWhereTheyStood(rows: Element[]): Promise<void> {
  const places = rows.map((row) => row.getBoundingClientRect());
  for (const { x, y, width, height } of places) {
    document.elementFromPoint(x + width / 2, y + height / 2)?.dispatchEvent(new MouseEvent('click', { bubbles: true }));
    await expect.poll(() => $(':animated').length).toBe(0);
  }
}
