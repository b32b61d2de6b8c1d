/** Measured: five moving pictures of 64 megapixels leave the page one frame in two seconds, and forty pictures none. */
const MOST_PIXELS_IN_SIGHT = 128_000_000;

/** In the order in which they came. */
const inSight = new Set<HTMLImageElement>();

const observer = new IntersectionObserver((changes) => {
  for (const { target, isIntersecting } of changes) {
    if (!(target instanceof HTMLImageElement)) continue;
    if (isIntersecting) inSight.add(target);
    else if (inSight.delete(target)) target.style.visibility = 'hidden';
  }
  share();
});

function share(): void {
  let left = MOST_PIXELS_IN_SIGHT;
  for (const { naturalWidth, naturalHeight, style } of inSight) {
    left -= naturalWidth * naturalHeight;
    style.visibility = left < 0 ? 'hidden' : '';
  }
}

/** Has a large picture painted while it is in sight, unless there are too many others: then it waits until they have gone. */
export function takeTurns(picture: HTMLImageElement): void {
  // Until the observer has looked: one that is drawn anew must not vanish.
  inSight.add(picture);
  observer.observe(picture);
  share();
}

export function leaveTurns(picture: HTMLImageElement): void {
  observer.unobserve(picture);
  if (inSight.delete(picture)) share();
}
