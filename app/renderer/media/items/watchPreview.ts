const PLACEHOLDERS = '.js-photo-preview-placeholder, .js-video-preview-placeholder, .js-link-preview-placeholder';

/** A preview that does not load gives way to the placeholder of its kind. The item stays usable. */
export function watchPreview($item: JQuery, handleFailure: () => void): void {
  const $placeholder = $item.find(PLACEHOLDERS);
  const $picture = $item.find('img');
  if ($placeholder.length === 0) return;
  $picture.one('error', () => {
    $picture.remove();
    $placeholder.prop('hidden', false);
    $item.find('.media-videos__icon--play').prop('hidden', true);
    $item.find('.media-videos__time').addClass('media-videos__time--no-preview').prop('hidden', true);
    handleFailure();
  });
}
