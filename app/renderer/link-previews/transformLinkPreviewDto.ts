/*
 * Turns the server's answer about a page into the preview that the components draw. A successful
 * answer goes through `readPage`, with Open Graph fields preferred to Twitter ones; otherwise the
 * link's own address may still serve as a photo.
 */
import { METADATA_MEDIA_TYPES } from '../core/consts';
import { getPreviewKind, isUriContainsPhoto, LINK_PREVIEW_URL_PATTERN, safeHref } from '../core/helpers';
import type { LinkPreviewDto } from './linkApi';

export interface LinkPreview {
  previewUrl: string;
  type: ReturnType<typeof getPreviewKind>;
  /** Fit to be a link. */
  image?: string;
  title?: string;
  siteName?: string;
  description?: string;
  hasMainData?: boolean;
}

function readImage({ ogImage, twitterImage, ogUrl = '' }: LinkPreviewDto): string | undefined {
  // The Twitter image counts only if `ogImage` is absent. `flat` makes a single image and a list
  // alike, and the first one is used.
  const address = [ogImage ?? twitterImage].flat()[0]?.url;
  const whole = address && [address, ogUrl + address].find((each) => LINK_PREVIEW_URL_PATTERN.test(each));
  return (whole && safeHref(whole)) || undefined;
}

function readPage(page: LinkPreviewDto, previewUrl: string): LinkPreview {
  const image = readImage(page);
  const title = page.ogTitle || page.twitterTitle;
  const description = page.ogDescription || page.twitterDescription;
  // The Open Graph type stands first, so it wins when both are more than "other".
  const kinds = [page.ogType, page.twitterCard].map(getPreviewKind);
  return {
    previewUrl,
    image,
    title,
    description,
    siteName: page.ogSiteName || page.twitterSite,
    type: kinds.find((kind) => kind !== METADATA_MEDIA_TYPES.OTHER) ?? METADATA_MEDIA_TYPES.OTHER,
    hasMainData: Boolean(title && (image || description)),
  };
}

/** Never rejects: a failure is no preview. */
export async function transformLinkPreviewDto(
  answer: Promise<LinkPreviewDto | null>,
  previewUrl: string,
): Promise<LinkPreview | null> {
  const page = await answer.catch(() => null);
  if (page?.success) return readPage(page, previewUrl);
  // A failed request leaves `page` null and ends without a preview, even for a photo's address.
  const image = page && isUriContainsPhoto(previewUrl) && safeHref(previewUrl);
  return image ? { type: METADATA_MEDIA_TYPES.PHOTO, previewUrl, image } : null;
}
