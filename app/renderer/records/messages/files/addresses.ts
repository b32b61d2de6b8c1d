import { config, withoutLastSlash } from '../../../core/config';

export const STATIC_FILE_API_PREFIX = '/api/v2/file/';

/** The host saves a link that carries this under the name that follows it. */
const DOWNLOAD_MARKER = '##isfile##';
/** A picked file or its preview, not yet uploaded. Nobody else can name one, while a "data:" address may be anybody's. */
const LOCAL_ADDRESS = /^blob:/;
const STEP_IN_PLACE_OR_UP = /^(?:\.|%2e){1,2}$/i;

/** Other people choose these paths: none may climb out of its folder or bring a marker of its own. */
function confine(path: string): string {
  return path
    .split('/')
    .filter((segment) => segment && !STEP_IN_PLACE_OR_UP.test(segment))
    .map((segment) => segment.replace(/[#?\\\s\p{Cc}]/gu, encodeURIComponent))
    .join('/');
}

/** Where the server hands out a stored file, without the server's address. */
export function filePath(storedName: string): string {
  return LOCAL_ADDRESS.test(storedName) ? storedName : STATIC_FILE_API_PREFIX + confine(storedName);
}

/** Whatever the path holds, the address lies under the server. Only a local address stays as it is. */
export function addressOnServer(path: string): string {
  if (LOCAL_ADDRESS.test(path)) return path;
  const root = `${withoutLastSlash(config.APIHost)}/`;
  const [steps = '', ...query] = (path.startsWith(root) ? path.slice(root.length) : path).split('?');
  return [root + confine(steps), ...query].join('?').replaceAll('#', '%23');
}

export function fileAddress(storedName: string): string {
  return addressOnServer(filePath(storedName));
}

/** Clips are asked for beside the REST root. Two sources are one clip only when this is equal. */
export function soundPath(storedName: string): string {
  return addressOnServer(storedName);
}

/** The link that saves a file under its name. `path` is a record's `fileUrl`, or a file's address. */
export function downloadLink(path: string, fileName: string | null | undefined): string {
  if (LOCAL_ADDRESS.test(path)) return path;
  // A name cut in the middle of an emoji cannot be encoded.
  const wholeCharacters = (fileName ?? '').replace(/\p{Cs}/gu, '_');
  return addressOnServer(path) + DOWNLOAD_MARKER + encodeURIComponent(wholeCharacters);
}
