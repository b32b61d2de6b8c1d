/*
 * Draws the pictures of a message: image, video preview, map and sticker. Image and video share a
 * pattern: usePicture loads the address, MediaWrapper holds the space and shows the loader, Face
 * is the button that opens the media, and Hint lays name, size and download over it. The map loads
 * its own address and is a link instead of a button, and the sticker has no frame at all.
 */
import clsx from 'clsx';
import { type PropsWithChildren, useCallback } from 'react';
import { LINK_TARGETS, Link } from '../../../components/kit/basics';
import { Icon } from '../../../components/kit/icons';
import { useFormatFileSize, useMediaLoadingState } from '../../../components/kit/resources';
import { isTall } from '../../../media';
import { ATTACHMENT_TYPE, type LocalUserMessage, mapServices } from '../../../records/messages';
import { showStickerFallback } from '../../bodies/brokenPictures';
import { MessageTemplateMediaWrapper as MediaWrapper } from '../frames/MessageTemplateMediaWrapper';
import { attachmentTexts } from './Attachment';
import styles from './fragments.module.css';
import { useCanDownload } from './useCanDownload';
import { usePicture } from './usePicture';

type Image = LocalUserMessage<'IMAGE'>['image'];
type Video = LocalUserMessage<'VIDEO'>['video'];

/**
 * A map has no dimensions of its own in the message, so its frame is fixed at twice as wide as
 * high.
 */
const MAP_FRAME = { width: 300, height: 150 };

/**
 * This calls the texts hook, so it has to be used at the top level of a component, even where it
 * stands inside markup.
 */
const useKindName = (type: string) => attachmentTexts().t('attachment-message', { type });

/**
 * Without onClick the button is disabled, which is how callers switch it off while there is
 * nothing to open.
 */
function Face({ label, onClick, children }: PropsWithChildren<{ label: string; onClick?(): void }>) {
  return (
    <button
      type="button"
      className={clsx(styles.fill, styles.face)}
      aria-label={label}
      disabled={!onClick}
      onClick={onClick}
    >
      {children}
    </button>
  );
}

/**
 * It stands beside Face and not inside it, because HTML allows no link within a button. An absent
 * or empty duration draws no timer.
 */
function Hint({ file: { name, fileSize, downloadUrl }, duration }: { file: Image | Video; duration?: string }) {
  return (
    <MediaWrapper.Hint>
      {duration && <MediaWrapper.Timer>{duration}</MediaWrapper.Timer>}
      <MediaWrapper.MetaList name={name} size={useFormatFileSize(fileSize)} />
      <MediaWrapper.Download name={name} downloadUrl={downloadUrl} isVisible={useCanDownload()} />
    </MediaWrapper.Hint>
  );
}

/**
 * The picture is drawn twice from one source: a blurred copy that fills the frame, and the real
 * one above it. Only the second carries the load and error handlers, so the state is reported
 * once.
 */
export function MessageFragmentImage({ image: file, onClick }: { image: Image; onClick(): void }) {
  const { image, isLoading, hasError } = usePicture(file.thumbSrc);
  // A tall picture covers the frame and may be cropped; others take the picture style.
  const fit = isTall(file.frame) ? styles.cover : styles.picture;
  // onClick is passed on only once usePicture returns an image, so a picture that is still being
  // fetched or has failed can't be opened.
  return (
    <MediaWrapper {...file.frame} isLoading={isLoading}>
      <Face label={`${useKindName(ATTACHMENT_TYPE.PHOTO)} ${file.name}`} onClick={image && onClick}>
        {image && <img src={image.src} className={clsx(styles.fill, styles.blur)} alt="message-img-blur" />}
        {image && <img {...image} className={clsx(styles.fill, fit)} alt="message-img" />}
        {hasError && <Icon.FallbackPhoto className={styles.fill} />}
      </Face>
      <Hint file={file} />
    </MediaWrapper>
  );
}

export function MessageFragmentVideo({ video, onClick }: { video: Video; onClick(): void }) {
  // A video without a preview counts as failed at once: the fallback icon appears and no loader is
  // shown.
  const { image, isLoading, hasError } = usePicture(video.previewSrc);
  // Opening depends on downloadUrl alone, so a video with a broken preview can still be played.
  // The play icon waits until the preview has loaded.
  return (
    <MediaWrapper {...video.frame} isLoading={isLoading}>
      <Face
        label={`${useKindName(ATTACHMENT_TYPE.VIDEO)} ${video.name}`}
        onClick={video.downloadUrl ? onClick : undefined}
      >
        {image && <img {...image} className={clsx(styles.fill, styles.cover)} alt="message-video" />}
        {image && !isLoading && <Icon.Play className={styles.play} />}
        {hasError && <Icon.FallbackVideo className={styles.fill} />}
      </Face>
      <Hint file={video} duration={video.duration} />
    </MediaWrapper>
  );
}

/** Where the deployment names no map service there is nothing to fetch, but the place can still be opened. */
export function MessageFragmentLocation({ location }: Pick<LocalUserMessage<'LOCATION'>, 'location'>) {
  const { isLoaded, isLoadedWithError, handleLoad, handleError } = useMediaLoadingState();
  const label = useKindName(ATTACHMENT_TYPE.LOCATION);
  // This may be empty, and then no load event will ever come. That is why isLoading below also
  // asks for a map; otherwise the loader would stay for good.
  const map = mapServices.staticMap(location);
  // Used in two places: within the link when there is no map address, and in place of the link
  // when the map failed to load.
  const fallback = <Icon.FallbackLocation className={styles.fill} />;
  return (
    <MediaWrapper {...MAP_FRAME} isLoading={Boolean(map) && !isLoaded}>
      {isLoadedWithError ? (
        fallback
      ) : (
        <Link
          className={clsx(styles.fill, styles.face)}
          href={location.googleMapsHref}
          target={LINK_TARGETS.BLANK}
          draggable={false}
          aria-label={label}
        >
          {map ? (
            <img
              src={map}
              className={clsx(styles.fill, styles.cover)}
              alt="location-map"
              draggable={false}
              onLoad={handleLoad}
              onError={handleError}
            />
          ) : (
            fallback
          )}
        </Link>
      )}
    </MediaWrapper>
  );
}

export function MessageFragmentSticker({ stickerUrl }: { stickerUrl: string }) {
  // useCallback keeps the ref the same between renders, so React runs it at mount and unmount and
  // not at each redraw. At unmount the holder is null and is skipped; void makes the callback
  // return nothing, since React may take a returned value for a cleanup.
  const mend = useCallback((holder: HTMLElement | null) => void (holder && showStickerFallback(holder)), []);
  return (
    <span ref={mend} className="message-sticker">
      <img
        className="message-sticker__image"
        src={stickerUrl}
        alt={useKindName(ATTACHMENT_TYPE.STICKER)}
        draggable={false}
      />
    </span>
  );
}
