import fallbackSticker from '../../../../assets/images/sticker_def.png?no-inline';

function whenBroken(root: ParentNode, selector: string, mend: (picture: HTMLImageElement) => void): void {
  for (const picture of root.querySelectorAll<HTMLImageElement>(selector)) {
    picture.addEventListener('error', () => mend(picture), { once: true });
  }
}

/** In code, because the page's content policy runs no handler that stands in markup. */
export function showStickerFallback(root: ParentNode): void {
  whenBroken(root, '.message-sticker__image', (picture) => {
    picture.src = fallbackSticker;
  });
}

export function mendBrokenPictures(root: ParentNode): void {
  showStickerFallback(root);
  whenBroken(root, '.message-location__map, .link-card__thumb > img', (picture) => picture.remove());
  whenBroken(root, '.link-card__photo > img', (picture) => picture.parentElement?.remove());
}
