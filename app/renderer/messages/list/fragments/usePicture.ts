import { useLoadResource, useMediaLoadingState } from '../../../components/kit/resources';

const IN_THE_PAGE = /^blob:/;

/** A picture of the server's, fetched as the signed-in user. `image` is for its `img`, and absent until it has come. */
export function usePicture(address: string | null) {
  const { isLoaded, isLoadedWithError, handleLoad, handleError } = useMediaLoadingState();
  const hasError = !address || isLoadedWithError;
  const ownAddress = address && IN_THE_PAGE.test(address) ? address : undefined;
  const askedFor = hasError || ownAddress ? undefined : address;
  const { staticResourceUrl } = useLoadResource({ src: askedFor, onError: handleError });
  const src = ownAddress ?? staticResourceUrl;
  return {
    hasError,
    isLoading: !hasError && !isLoaded,
    image: src && !hasError ? { src, draggable: false, onLoad: handleLoad, onError: handleError } : undefined,
  };
}
