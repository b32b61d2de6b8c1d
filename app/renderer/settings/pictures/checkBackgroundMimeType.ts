import { showAlert } from '../../core/alerts';
import { ALLOWED_IMAGE_MIME_TYPES } from '../../core/consts';

function readAsDataUrl(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

/** Also refuses a text that is called "a.png". */
async function readPicture(file: File): Promise<string | undefined> {
  if (!ALLOWED_IMAGE_MIME_TYPES.includes(file.type)) return undefined;
  try {
    const source = await readAsDataUrl(file);
    await Object.assign(new Image(), { src: source }).decode();
    return source;
  } catch {
    return undefined;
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
  else showAlert('upload-file-warning-title', 'upload-file-warning-not-supported-type');
}
