import { METADATA_MEDIA_TYPES, METADATA_MEDIA_TYPES_MAP } from '../consts';
import { injector } from '../injector';
import { isUriContainsPhoto } from './addresses';
import { safeHref } from './safeHref';

type PreviewImage = { url?: string } | { url?: string }[];

type PreviewKind = (typeof METADATA_MEDIA_TYPES)[keyof typeof METADATA_MEDIA_TYPES];

type PageText =
  `og${'Title' | 'Description' | 'SiteName' | 'Type' | 'Url'}` | `twitter${'Title' | 'Description' | 'Site' | 'Card'}`;

/** What the server has read from a page's head. */
export interface LinkPreviewAnswer extends Partial<Record<PageText, string>> {
  success?: boolean;
  ogImage?: PreviewImage;
  twitterImage?: PreviewImage;
}

interface LinkPreviewSource {
  /** Calls back exactly once; without an answer when the request failed. */
  getData(encodedAddress: string, callback: (answer?: LinkPreviewAnswer) => void): void;
}

export interface PagePreview {
  previewUrl: string;
  urls: readonly string[];
  type: PreviewKind;
  image: string | null;
  title?: string;
  description?: string;
  siteName?: string;
  hasMainData?: boolean;
}

declare module '../injector' {
  interface PageServices {
    'link.preview.source': LinkPreviewSource;
  }
}

/** Each is a request for every reader, and whoever sends a thousand addresses sends no page to look at. */
const ADDRESSES_ASKED = 20;

/** Of a message's addresses, those that may be asked about. */
export function addressesWithPreview(addresses: readonly string[]): string[] {
  // An address that ends in half an emoji cannot be percent-encoded.
  const isFit = (address: string) => safeHref(address) && !/\p{Surrogate}/u.test(address);
  return addresses.slice(0, ADDRESSES_ASKED).filter(isFit);
}

export const LINK_PREVIEW_URL_PATTERN = /^(?:ftp|https?):\/\/[^\s"]+$/;

export function getPreviewKind(pageType: string | undefined): PreviewKind {
  const kinds = [METADATA_MEDIA_TYPES.VIDEO, METADATA_MEDIA_TYPES.PHOTO];
  const found = kinds.find((kind) => METADATA_MEDIA_TYPES_MAP[kind].some((type) => type === pageType));
  return found ?? METADATA_MEDIA_TYPES.OTHER;
}

function getImage({ ogImage, twitterImage, ogUrl = '' }: LinkPreviewAnswer): string | null {
  const address = [ogImage].flat()[0]?.url || [twitterImage].flat()[0]?.url;
  if (!address) return null;
  if (LINK_PREVIEW_URL_PATTERN.test(address)) return safeHref(address);
  return LINK_PREVIEW_URL_PATTERN.test(ogUrl) ? safeHref(ogUrl + address) : null;
}

function toPreview(answer: LinkPreviewAnswer, previewUrl: string, urls: readonly string[]): PagePreview {
  const title = answer.ogTitle || answer.twitterTitle;
  const description = answer.ogDescription || answer.twitterDescription;
  const image = getImage(answer);
  return {
    title,
    description,
    previewUrl,
    urls,
    siteName: answer.ogSiteName || answer.twitterSite,
    type: getPreviewKind(answer.ogType || answer.twitterCard),
    image,
    hasMainData: Boolean(title && (image || description)),
  };
}

/** Asks about one address at a time and calls back with the first preview; never, when no address has one. */
export function getMetadataFromUrls(urls: readonly string[], onPreview: (preview: PagePreview) => void): void {
  const askInTurn = ([address, ...rest]: readonly string[]): void => {
    if (address === undefined) return;
    injector.get('link.preview.source').getData(encodeURIComponent(address), (answer) => {
      if (answer?.success) onPreview(toPreview(answer, address, urls));
      else if (!isUriContainsPhoto(address)) askInTurn(rest);
      else onPreview({ previewUrl: address, urls, type: METADATA_MEDIA_TYPES.PHOTO, image: address });
    });
  };
  askInTurn(addressesWithPreview(urls));
}
