import { tell } from '../../core/alerts';
import { ALLOWED_IMAGE_MIME_TYPES } from '../../core/consts';
import { mayBeLoaded, readAsDataUrl } from '../../core/pictures';

/** False also for a text that is called "a.png". */
async function isPicture(file: File): Promise<boolean> {
  if (!ALLOWED_IMAGE_MIME_TYPES.includes(file.type) || !(await mayBeLoaded(file))) return false;
  const address = URL.createObjectURL(file);
  try {
    await Object.assign(new Image(), { src: address }).decode();
    return true;
  } catch {
    return false;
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
  const source = (await isPicture(file)) && (await readAsDataUrl(file));
  // So that the same file can be chosen again.
  target.value = '';
  if (source) onLoad(source);
  else tell('upload-file-warning-title', 'upload-file-warning-not-supported-type');
}
