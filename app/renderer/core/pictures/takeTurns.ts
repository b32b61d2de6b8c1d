/** Measured: five moving pictures of 64 megapixels leave the page one frame in two seconds, and forty pictures none. */
const MOST_PIXELS_IN_SIGHT = 128_000_000;
const MANY_PIXELS = 16_000_000;
/**
 * Each frame of the page waits for the next one of all that move, as large as they are stored. Measured on a busy machine:
 * these leave it thirty frames a second, and twice as many leave two.
 */
const MOST_MOVING_PIXELS = 4_000_000;
/** An engine that doesn't know it cannot hold a picture still either. */
const MOVING = ':animated-image';
const canHoldStill = CSS.supports(`selector(${MOVING})`);
const AVATAR = '/api/v2/avatar/';

/** In the order in which they came. */
const inSight = new Set<HTMLImageElement>();
/** By address: one that is drawn anew goes on. */
let moving = new Set<string>();

export const pixelsOf = ({ naturalWidth, naturalHeight }: HTMLImageElement) => naturalWidth * naturalHeight;

const isLarge = (picture: HTMLImageElement) => pixelsOf(picture) > MANY_PIXELS;
const moves = (picture: HTMLImageElement) => canHoldStill && picture.matches(MOVING);

const observer = new IntersectionObserver((changes) => {
  for (const { target, isIntersecting } of changes) {
    if (!(target instanceof HTMLImageElement)) continue;
    if (isIntersecting) inSight.add(target);
    else if (inSight.delete(target) && isLarge(target)) target.style.visibility = 'hidden';
  }
  share();
});

function share(): void {
  // One that another picture follows is judged anew once that is whole.
  const shown = [...inSight].filter(({ isConnected, complete }) => isConnected && complete);
  let left = MOST_PIXELS_IN_SIGHT;
  for (const picture of shown) {
    if (isLarge(picture)) left -= pixelsOf(picture);
    picture.style.visibility = isLarge(picture) && left < 0 ? 'hidden' : '';
  }
  shareMotion(shown.filter(moves));
}

/** What moves goes on while it is in sight, so that nothing stops before the user's eyes, but makes way for a dialog. */
function shareMotion(pictures: HTMLImageElement[]): void {
  const rankOf = (picture: HTMLImageElement) =>
    2 * Number(picture.closest('[aria-modal]') !== null) + Number(moving.has(picture.src));
  const chosen = new Set<string>();
  let left = MOST_MOVING_PIXELS;
  for (const picture of pictures.sort((one, other) => rankOf(other) - rankOf(one))) {
    const { src, style } = picture;
    if (!chosen.has(src) && !src.includes(AVATAR) && pixelsOf(picture) <= left) {
      left -= pixelsOf(picture);
      chosen.add(src);
    }
    style.setProperty('image-animation', chosen.has(src) ? '' : 'stopped');
  }
  moving = chosen;
}

export const needsTurn = (picture: HTMLImageElement) => isLarge(picture) || moves(picture);

/**
 * Has a picture painted while it is in sight, and moving, unless there is too much else: then a large one waits until that
 * has gone, and a moving one shows its first frame. An avatar always does: it is on every screen, all day.
 */
export function takeTurns(picture: HTMLImageElement): void {
  // Until the observer has looked: one that is drawn anew must not vanish.
  inSight.add(picture);
  // It says nothing again of one that it knows already.
  observer.unobserve(picture);
  observer.observe(picture);
  share();
}

export function leaveTurns(picture: HTMLImageElement): void {
  observer.unobserve(picture);
  if (inSight.delete(picture)) share();
}
