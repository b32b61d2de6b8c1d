import fallbackSticker from '../../../../assets/images/sticker_def.png?no-inline';

function replaceSticker({ target: picture }: Event): void {
  if (!(picture instanceof HTMLImageElement) || !picture.matches('.message-sticker__image')) return;
  if (picture.getAttribute('src') !== fallbackSticker) picture.src = fallbackSticker;
}

/**
 * It is asked for again when the line is back. Until then a map or a thumbnail keeps its place over what stands for it, and
 * a photo takes none. Whether it is visible is for those to say who know when the page can paint it.
 */
function followPicture({ type, target: picture }: Event): void {
  if (!(picture instanceof HTMLImageElement)) return;
  const isLost = type === 'error';
  if (picture.matches('.message-location__map, .link-card__thumb > img')) picture.style.opacity = isLost ? '0' : '';
  else if (picture.parentElement?.matches('.link-card__photo')) {
    picture.parentElement.hidden = isLost;
    // A lazy one would wait until it is in sight.
    picture.loading = 'eager';
  }
}

/** In code, because the page's content policy runs no handler that stands in markup. Also for pictures that come later. */
export function showStickerFallback(root: Node): void {
  root.addEventListener('error', replaceSticker, true);
}

export function mendBrokenPictures(root: Node): void {
  showStickerFallback(root);
  root.addEventListener('error', followPicture, true);
  root.addEventListener('load', followPicture, true);
}
