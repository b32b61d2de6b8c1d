import { tell } from '../../core/alerts';
import { ALLOWED_IMAGE_MIME_TYPES } from '../../core/consts';
import { readAsDataUrl, toLoadable } from '../../core/pictures';

/** Pixels. It may fill a whole window. */
const BACKGROUND_SIDE = 1920;

/** Nothing also for a text that is called "a.png". */
async function readPicture(file: File): Promise<string | undefined> {
  if (!ALLOWED_IMAGE_MIME_TYPES.includes(file.type)) return undefined;
  let address = '';
  try {
    // Rather blurred than not at all, where the larger picture takes too long.
    const content = await toLoadable(file, BACKGROUND_SIDE).catch(() => toLoadable(file));
    address = URL.createObjectURL(content);
    await Object.assign(new Image(), { src: address }).decode();
    return await readAsDataUrl(content);
  } catch {
    return undefined;
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Gives the picture chosen in a file input as a data URL. What is no picture gets an alert, and the input is cleared. */
export async function checkBackgroundMimeType(
  { target }: { target: HTMLInputElement },
  onLoad: (source: string) => void,
): Promise<void> {
  const file = target.files?.[0];
  if (!file) return;
  const source = await readPicture(file);
  // So that the same file can be chosen again.
  target.value = '';
  if (source) onLoad(source);
  else tell('upload-file-warning-title', 'upload-file-warning-not-supported-type');
}
