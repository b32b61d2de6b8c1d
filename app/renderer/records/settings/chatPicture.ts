const DATA_URL_START = /^data:(image\/[\w.+-]+);base64,/;

/** The upload that is on show, and the object address that must be given back when it goes. */
let shown: { source: string; address: string } | undefined;

function toBlob(source: string): Blob | undefined {
  const [start, type] = DATA_URL_START.exec(source) ?? [];
  if (!start) return undefined;
  try {
    const characters = atob(source.slice(start.length));
    const bytes = new Uint8Array(characters.length);
    for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
    return new Blob([bytes], { type });
  } catch {
    return undefined;
  }
}

/** A style value of more than 2 MiB is dropped without a word, so a data URL will not do. */
function holdUpload(source: string | undefined): string | undefined {
  if (source === shown?.source) return shown?.address;
  if (shown) URL.revokeObjectURL(shown.address);
  const blob = source && toBlob(source);
  shown = blob ? { source, address: URL.createObjectURL(blob) } : undefined;
  return shown?.address;
}

/** Gives every chat area a shipped picture by its path, an uploaded one by its data URL, or none. */
export function showChatPicture({ path, source }: { path?: string; source?: string }): void {
  // A relative address would be resolved against the style sheet that uses the variable.
  const address = holdUpload(source) ?? (path && new URL(path, document.baseURI).href);
  document.documentElement.style.setProperty('--chat-bg-image', address ? `url("${address}")` : '');
}
