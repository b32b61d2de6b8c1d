/** From the click to the frame after the rows, and how much of that the page's request took. Runs inside the page. */
export async function switchTo(name: string): Promise<{ shownMs: number; waitedMs: number }> {
  const before = document.querySelector('.dialog');
  performance.clearResourceTimings();
  const start = performance.now();
  [...document.querySelectorAll<HTMLElement>('.js-chat-name')].find((row) => row.textContent === name)?.click();
  while (document.querySelector('.dialog') === before || !document.querySelector('.dialog li.message')) {
    await new Promise(requestAnimationFrame);
  }
  await new Promise((painted) => setTimeout(painted));
  const request = performance.getEntriesByType('resource').find((entry) => entry.name.includes('/around'));
  return { shownMs: performance.now() - start, waitedMs: request?.duration ?? 0 };
}
