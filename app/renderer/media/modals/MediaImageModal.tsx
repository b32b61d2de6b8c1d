/*
 * Shows one chat photo in the shared viewer frame, with zoom. The viewer state supplies the
 * address and the load handlers, the picture reports back through those, and zoom is attached once
 * the loader has gone.
 */
import { useLayoutEffect, useRef } from 'react';
import { useLoadResource } from '../../components/kit/resources';
import { mediaTexts } from '../mediaTexts';
import { attachZoom, markTall } from '../viewers/frame/attachZoom';
import { sharpenDrawing } from '../viewers/frame/sharpenDrawing';
import { MediaViewModal } from './MediaViewModal';
import { useViewer, type Viewer } from './useViewer';
import { PHOTOS } from './viewerKinds';
import { viewerTexts } from './viewerTexts';

/**
 * Deleting is not listed, so the pinned messages drawer stays open after it.
 */
const CLOSE_DRAWER = ['goToMessage', 'replyMessage', 'forwardMessage'] as const;

function ZoomArea({ viewer: { message, src, isLoaderVisible, handleLoad, handleError } }: { viewer: Viewer }) {
  // `handleError` serves both failures: the resource that cannot be had, and the image element
  // that cannot show it.
  const { staticResourceUrl } = useLoadResource({ src, onError: handleError });
  const picture = useRef<HTMLImageElement>(null);
  const mimeType = message?.file.file.mimeType;
  // Runs after React has unhidden the picture and before the browser paints. The returned
  // `destroy` is called on its own, so it must not depend on `this`.
  useLayoutEffect(() => {
    if (isLoaderVisible || !picture.current) return undefined;
    markTall(picture.current);
    return attachZoom(picture.current, { isContained: false }).destroy;
  }, [isLoaderVisible]);
  // Kept apart from the zoom effect, so a changed mime type redoes the sharpening without
  // resetting the zoom.
  useLayoutEffect(() => {
    if (isLoaderVisible || !picture.current) return undefined;
    return sharpenDrawing(picture.current, mimeType);
  }, [isLoaderVisible, mimeType]);
  return (
    <div className="media-gallery__frame">
      {staticResourceUrl && (
        <img
          ref={picture}
          src={staticResourceUrl}
          alt="media-image"
          hidden={isLoaderVisible}
          draggable={false}
          className="media-gallery__image"
          onLoad={handleLoad}
          onError={handleError}
        />
      )}
    </div>
  );
}

/**
 * The message id as key gives each photo a new `ZoomArea`, so no zoom is carried to the next one.
 */
export function MediaImageModal() {
  const viewer = useViewer(PHOTOS);
  const kindName = viewerTexts().t('photo');
  const errorText = mediaTexts().t('failedToLoadImage');
  return (
    <MediaViewModal viewer={viewer} kindName={kindName} errorText={errorText} toolsThatCloseDrawer={CLOSE_DRAWER}>
      {viewer.src && <ZoomArea key={viewer.message?._id} viewer={viewer} />}
    </MediaViewModal>
  );
}
