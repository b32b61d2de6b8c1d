declare global {
  interface Uint8ArrayConstructor {
    fromBase64?(text: string): Uint8Array<ArrayBuffer>;
  }
}

const DATA_URL_START = /^data:(image\/[\w.+-]+);base64,/;

function createAddress(source: string): string | undefined {
  const [start, type] = DATA_URL_START.exec(source) ?? [];
  if (!start) return undefined;
  const content = source.slice(start.length);
  try {
    // Younger than some engines, but a picture of 3 MB would hold up a frame without it.
    const bytes =
      Uint8Array.fromBase64?.(content) ?? Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
    return URL.createObjectURL(new Blob([bytes], { type }));
  } catch {
    return undefined;
  }
}

/**
 * Object addresses for uploaded pictures. Their data URLs will not do: a style value of more than 2 MiB is dropped
 * without a word, and whoever watches the page's traffic would get each load with millions of characters.
 */
export class UploadAddresses {
  private held = new Map<string, string | undefined>();

  /** Gives back the addresses of all others. What is no picture has none. */
  hold(sources: string[]): (string | undefined)[] {
    const before = this.held;
    this.held = new Map();
    for (const source of sources) {
      if (!this.held.has(source)) this.held.set(source, before.get(source) ?? createAddress(source));
    }
    for (const [source, address] of before) if (address && !this.held.has(source)) URL.revokeObjectURL(address);
    return sources.map((source) => this.held.get(source));
  }
}
