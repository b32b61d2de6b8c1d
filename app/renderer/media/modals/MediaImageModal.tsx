import { useLoadResource } from '../../components/kit/resources';
import { mediaTexts } from '../mediaTexts';
import { attachZoom } from '../viewers/frame/attachZoom';
import { MediaViewModal } from './MediaViewModal';
import { useViewer, type Viewer } from './useViewer';
import { PHOTOS } from './viewerKinds';
import { viewerTexts } from './viewerTexts';

const CLOSE_DRAWER = ['goToMessage', 'replyMessage', 'forwardMessage'] as const;

const zoomFreely = (frame: HTMLDivElement) => attachZoom(frame, { isContained: false }).destroy;

function ZoomArea({ viewer: { src, isLoaderVisible, handleLoad, handleError } }: { viewer: Viewer }) {
  const { staticResourceUrl } = useLoadResource({ src, onError: handleError });
  return (
    <div ref={zoomFreely} className="media-gallery__frame">
      {staticResourceUrl && (
        <img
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
