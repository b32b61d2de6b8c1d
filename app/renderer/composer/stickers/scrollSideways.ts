const WHEEL_SHARE = 0.1;

/** Lets the wheel, and a drag with the button held, move a bar that is wider than its room. */
export function scrollSideways(bar: HTMLElement): void {
  bar.addEventListener('wheel', (event) => {
    if (!event.deltaY) return;
    event.preventDefault();
    bar.scrollLeft += event.deltaY * WHEEL_SHARE;
  });

  let grip: number | undefined;
  bar.addEventListener('mousedown', ({ clientX }) => {
    grip = bar.scrollLeft + clientX;
  });
  bar.addEventListener('mousemove', ({ clientX }) => {
    if (grip !== undefined) bar.scrollLeft = grip - clientX;
  });
  for (const end of ['mouseup', 'mouseleave']) {
    bar.addEventListener(end, () => {
      grip = undefined;
    });
  }
}
