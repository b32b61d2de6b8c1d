import { basename } from 'node:path';
import type { Plugin } from 'vite';

/** Code comes from our own files only. Pictures and requests go to whichever server the user chose. */
const contentPolicy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' http: https: data: blob:",
  "media-src 'self' http: https: data: blob:",
  "connect-src 'self' http: https: ws: wss: data: blob:",
  'frame-src http: https:',
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');

/** A document's source lies beside its feature; the host asks for it by file name alone. */
export function pageDocuments(): Plugin {
  return {
    name: 'page-documents',
    enforce: 'post',
    transformIndexHtml: () => [
      { tag: 'meta', attrs: { charset: 'utf-8' } },
      { tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content: contentPolicy } },
    ],
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.fileName.endsWith('.html')) file.fileName = basename(file.fileName);
      }
    },
  };
}
