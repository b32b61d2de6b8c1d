/*
 * Shows what is known about a message's links as a picture or a card. `useMetaData` supplies one
 * preview or null, and the exported component chooses the form: a bare photo, a video card with
 * the whole picture, or a default card with a small one. The cards share `Info` for the texts and
 * `LinkedPicture` for the image, and each picture remembers for itself whether it failed to load.
 */
import clsx from 'clsx';
import { LINK_TARGETS, Link } from '../components/kit/basics';
import { Icon } from '../components/kit/icons';
import { useLostPicture } from '../components/kit/resources';
import { METADATA_MEDIA_TYPES } from '../core/consts';
import type { LinkPreview } from './transformLinkPreviewDto';
import { useMetaData } from './useMetaData';
import './linkPreviews.css';

function Info({ title, description, siteName }: LinkPreview) {
  // Without any text there is no empty box left in the card.
  if (!title && !description && !siteName) return null;
  return (
    <div className="link-card__info" dir="auto">
      {title && <span className="link-card__title">{title}</span>}
      {description && <p className="link-card__description">{description}</p>}
      {siteName && <span className="link-card__site">{siteName}</span>}
    </div>
  );
}

/**
 * The link opens the picture itself, not the page it came from. The picture's host is not told
 * which page asked for the image.
 */
function LinkedPicture({ src, className, onError }: { src: string; className: string; onError(): void }) {
  return (
    <Link href={src} target={LINK_TARGETS.BLANK} className={className} draggable={false}>
      <img src={src} alt="metadata-img" referrerPolicy="no-referrer" draggable={false} onError={onError} />
    </Link>
  );
}

function Photo({ src }: { src?: string }) {
  const [isLost, lose] = useLostPicture();
  // A missing or failed picture takes no room at all.
  if (!src || isLost) return null;
  return <LinkedPicture src={src} className="link-card__photo" onError={lose} />;
}

function CroppedPhoto({ src }: { src?: string }) {
  const [isLost, lose] = useLostPicture();
  // Unlike `Photo`, this one keeps its place: a missing or failed picture is replaced by an icon
  // in a box of the same class.
  if (src && !isLost) return <LinkedPicture src={src} className="link-card__thumb" onError={lose} />;
  return (
    <span className="link-card__thumb">
      <Icon.FallbackLink size={56} />
    </span>
  );
}

interface CardProps {
  preview: LinkPreview;
  isForward?: boolean;
}

function Video({ preview, isForward }: CardProps) {
  return (
    <div className={clsx('link-card link-card--video', isForward && 'link-card--forwarded')}>
      <Photo src={preview.image} />
      <Info {...preview} />
    </div>
  );
}

function Default({ preview, isForward }: CardProps) {
  return (
    <div className={clsx('link-card', isForward && 'link-card--forwarded')}>
      <CroppedPhoto src={preview.image} />
      <Info {...preview} />
    </div>
  );
}

/** The preview of the first link that has one. */
export function MessageFragmentMetaData({
  metadataUrls,
  isForward,
}: {
  metadataUrls: readonly string[];
  isForward?: boolean;
}) {
  const preview = useMetaData(metadataUrls);
  // Photos come first because one recognised by its address alone carries no `hasMainData` and
  // would be dropped by the next check. The key gives another picture a fresh component, so an
  // earlier loading failure doesn't stick to it.
  if (preview?.type === METADATA_MEDIA_TYPES.PHOTO) return <Photo key={preview.image} src={preview.image} />;
  if (!preview?.hasMainData) return null;
  const Card = preview.type === METADATA_MEDIA_TYPES.VIDEO ? Video : Default;
  return <Card key={preview.previewUrl} preview={preview} isForward={isForward} />;
}
