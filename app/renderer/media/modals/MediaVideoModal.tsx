/*
 * Plays one chat video in the shared viewer frame. The viewer state gives the address, the player
 * starts by itself once a usable resource address is there, and its load and error events go back
 * to that state to switch the loader and the error text.
 */
import { useLoadResource, VideoPlayer } from '../../components/kit/resources';
import { fileAddress } from '../../records/messages';
import { playableType } from '../viewers/video/playableType';
import { MediaViewModal } from './MediaViewModal';
import { useViewer, type Viewer } from './useViewer';
import { VIDEOS } from './viewerKinds';
import { viewerTexts } from './viewerTexts';

/**
 * Replying and forwarding are not listed, so they leave the pinned messages drawer open.
 */
const CLOSE_DRAWER = ['goToMessage', 'deleteMessage'] as const;

function Video({ viewer: { src, message, isLoaderVisible, handleLoad, handleError } }: { viewer: Viewer }) {
  const { staticResourceUrl } = useLoadResource({ src, onError: handleError });
  if (!staticResourceUrl) return null;
  // A video without a preview gets no poster at all, rather than an address built from nothing.
  const preview = message?.file.metaData?.videoPreviewUri;
  return (
    <div className="media-gallery__frame">
      <VideoPlayer
        src={staticResourceUrl}
        type={playableType(message?.file.file.mimeType)}
        poster={preview ? fileAddress(preview) : undefined}
        isAutoPlay
        isHidden={isLoaderVisible}
        onLoad={handleLoad}
        onError={handleError}
      />
    </div>
  );
}

/**
 * Keyed by message id, the player is rebuilt for each video instead of being handed a new source.
 */
export function MediaVideoModal() {
  const viewer = useViewer(VIDEOS);
  const { t } = viewerTexts();
  return (
    <MediaViewModal
      viewer={viewer}
      kindName={t('video')}
      errorText={t('failedToLoadVideo')}
      toolsThatCloseDrawer={CLOSE_DRAWER}
    >
      {viewer.src && <Video key={viewer.message?._id} viewer={viewer} />}
    </MediaViewModal>
  );
}
