import fallbackSticker from '../../../../assets/images/sticker_def.png?no-inline';

function replaceSticker({ target: picture }: Event): void {
  if (!(picture instanceof HTMLImageElement) || !picture.matches('.message-sticker__image')) return;
  if (picture.getAttribute('src') !== fallbackSticker) picture.src = fallbackSticker;
}

/** A lost map or thumbnail keeps its place over what stands for it: it is asked for again when the line is back. */
function followPicture({ type, target: picture }: Event): void {
  if (!(picture instanceof HTMLImageElement)) return;
  const isLost = type === 'error';
  if (picture.matches('.message-location__map, .link-card__thumb > img'))
    picture.style.visibility = isLost ? 'hidden' : '';
  else if (isLost && picture.matches('.link-card__photo > img')) picture.parentElement?.remove();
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
