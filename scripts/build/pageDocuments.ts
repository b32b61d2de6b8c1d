import { basename } from 'node:path';
import type { HtmlTagDescriptor, IndexHtmlTransformContext, Plugin } from 'vite-8';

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

/** The engine asks the server for an icon that no document names, and logs that there is none. */
const NO_ICON: HtmlTagDescriptor = { tag: 'link', attrs: { rel: 'icon', href: 'data:,' } };

/** A document's source lies beside its feature; the host asks for it by file name alone. */
export function pageDocuments(): Plugin {
  return {
    name: 'page-documents',
    enforce: 'post',
    transformIndexHtml: (html, context) => [
      { tag: 'meta', attrs: { charset: 'utf-8' } },
      { tag: 'meta', attrs: { 'http-equiv': 'Content-Security-Policy', content: contentPolicy } },
      ...(html.includes('rel="icon"') ? [] : [NO_ICON]),
      ...preloads(context),
    ],
    generateBundle(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.fileName.endsWith('.html')) file.fileName = basename(file.fileName);
      }
    },
  };
}

/** An entry imports late only to fix the order in which modules run. They can be fetched and compiled meanwhile. */
function preloads({ chunk, bundle }: IndexHtmlTransformContext): HtmlTagDescriptor[] {
  const link = (file: string, attrs: Record<string, string>): HtmlTagDescriptor => ({
    tag: 'link',
    attrs: { ...attrs, crossorigin: true, href: `/${file}` },
    injectTo: 'head',
  });
  const importsOf = (file: string): string[] => {
    const script = bundle?.[file];
    return script?.type === 'chunk' ? script.imports : [];
  };
  // The document names these by itself.
  const first = [chunk?.fileName, ...(chunk?.imports ?? []).flatMap((file) => [file, ...importsOf(file)])];
  return (chunk?.dynamicImports ?? []).flatMap((file) => {
    const late = bundle?.[file];
    if (late?.type !== 'chunk') return [];
    const scripts = [file, ...late.imports].filter((name) => !first.includes(name));
    return [
      ...scripts.map((script) => link(script, { rel: 'modulepreload' })),
      ...[...(late.viteMetadata?.importedCss ?? [])].map((sheet) => link(sheet, { rel: 'preload', as: 'style' })),
    ];
  });
}
