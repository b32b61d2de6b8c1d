import { TEXT_FILE_TYPES } from '../consts';

/** Done when it returns; throws when the engine refuses, so that the caller never reports a copy that failed. */
export function copyToClipBoard(text: string | number): void {
  let isCopied = false;
  // Unlike a hidden field, the event leaves the focus and the user's selection alone.
  const fillClipboard = (event: ClipboardEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
    event.clipboardData?.setData('text/plain', String(text));
    isCopied = Boolean(event.clipboardData);
  };
  window.addEventListener('copy', fillClipboard, true);
  document.execCommand('copy');
  window.removeEventListener('copy', fillClipboard, true);
  if (!isCopied) throw new Error('The clipboard refused the text');
}

export function createLogFile(data: unknown, type: string = TEXT_FILE_TYPES.JSON): Blob {
  return new Blob([JSON.stringify(data, null, 2)], { type });
}

/** Throws for an address that the click would run instead of saving. */
export function downloadFile(address: string, fileName: string): void {
  const anchor = Object.assign(document.createElement('a'), { href: address, download: fileName });
  if (anchor.protocol === 'javascript:') throw new Error('This address cannot be downloaded');
  anchor.click();
}

const EMPTY_WASM_MODULE = [0x00, 0x61, 0x73, 0x6d, 0x01, 0x00, 0x00, 0x00];

export function isWasmSupported(): boolean {
  try {
    const module = new WebAssembly.Module(Uint8Array.from(EMPTY_WASM_MODULE));
    return (
      typeof WebAssembly.instantiate === 'function' && new WebAssembly.Instance(module) instanceof WebAssembly.Instance
    );
  } catch {
    console.warn('Wasm in not supported');
    return false;
  }
}
