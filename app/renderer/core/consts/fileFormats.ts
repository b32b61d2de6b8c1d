/**
 * Sorts files and addresses into pictures, texts, presentations, tables and schemes, by MIME type,
 * by format name or by the ending of an address. `anyOf` turns a list of MIME types into one
 * pattern that must match the whole string, in either case. It escapes "." and "+", which are
 * operators in a pattern: unescaped, `image/svg+xml` would match "image/svggxml" and not itself.
 * Other operators are not escaped, so an entry must not contain them. The patterns carry no "g"
 * flag, so `test` keeps no position between calls and they can be shared.
 */
const anyOf = (types: string[]) => new RegExp(`^(?:${types.join('|').replace(/[.+]/g, '\\$&')})$`, 'i');

/**
 * Not the same set as `ALLOWED_IMAGE_MIME_TYPES`: `image/tiff` is only here, `image/webp` only
 * there.
 */
export const IMAGE_FILTER = anyOf([
  'image/bmp',
  'image/cis-cod',
  'image/gif',
  'image/ief',
  'image/jpg',
  'image/jpeg',
  'image/pipeg',
  'image/png',
  'image/svg+xml',
  'image/tiff',
  'image/x-cmu-raster',
  'image/x-cmx',
  'image/x-icon',
  'image/x-portable-anymap',
  'image/x-portable-bitmap',
  'image/x-portable-graymap',
  'image/x-portable-pixmap',
  'image/x-rgb',
  'image/x-xbitmap',
  'image/x-xpixmap',
  'image/x-xwindowdump',
]);

/**
 * These go into the pattern below as they stand, without the escaping of `anyOf`, so an entry with
 * an operator such as "." or "+" would change its meaning.
 */
const pictureEndings = [
  'jpg',
  'ief',
  'jpeg',
  'pipeg',
  'svg',
  'bmp',
  'gif',
  'png',
  'tiff',
  'x-cmu-raster',
  'x-cmx',
  'x-icon',
  'x-portable-anymap',
  'x-portable-bitmap',
  'x-portable-graymap',
  'x-portable-pixmap',
  'x-rgb',
  'x-xbitmap',
  '-xpixmap',
  'x-xwindowdump',
];

/**
 * Matches "a.png" and "a.png?w=20", but not "a.png#top", since only a query may follow the ending.
 * With the "m" flag the end of any line will do, not just that of the whole text. Case counts,
 * unlike in `anyOf`: "a.PNG" does not match.
 */
export const URL_IMAGE_EXTENSION_FILTER = new RegExp(`(?:${pictureEndings.join('|')})(?:\\?.*)?$`, 'm');

/** What an avatar or a background may be. */
export const ALLOWED_IMAGE_MIME_TYPES: readonly string[] = [
  'image/gif',
  'image/jpeg',
  'image/pjpeg',
  'image/png',
  'image/svg+xml',
  'image/vnd.microsoft.icon',
  'image/x-icon',
  'image/vnd.wap.wbmp',
  'image/webp',
  'image/bmp',
];

export const FILE_EXTENSION = { PNG: 'png' } as const;
export const FILE_TYPE_MULTIPART = 'multipart/*';
export const TEXT_FILE_TYPES = { JSON: 'text/json' } as const;
export const PDF_MIME_TYPE = /^application\/pdf$/;

/**
 * Upper case, so a lookup by `includes` finds "DOCX" and not "docx". Typed as plain strings,
 * because `includes` on a literal tuple would refuse an arbitrary string.
 */
export const TEXT_FORMAT_TYPES: readonly string[] = [
  'DOC',
  'DOCM',
  'DOCX',
  'DOT',
  'DOTM',
  'DOTX',
  'ODT',
  'RTF',
  'TXT',
  'PAGES',
  'OTT',
];

/**
 * Written in lower case, yet the usual spelling "macroEnabled" matches too, as `anyOf` ignores
 * case.
 */
export const TEXT_MIME_TYPES = anyOf([
  'application/msword',
  'application/vnd.ms-word.document.macroenabled.12',
  'application/vnd.ms-word.template.macroenabled.12',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.template',
  'application/vnd.oasis.opendocument.text',
  'application/vnd.oasis.opendocument.text-template',
  'application/rtf',
  'text/rtf',
  'text/plain',
  'application/vnd.apple.pages',
  'application/x-iwork-pages-sffpages',
]);

export const PRESENTATION_FORMAT_TYPES: readonly string[] = [
  'ODP',
  'POT',
  'POTM',
  'POTX',
  'PPA',
  'PPAM',
  'PPS',
  'PPSM',
  'PPSX',
  'PPT',
  'PPTM',
  'PPTX',
  'SLDX',
  'SLDM',
  'OTP',
];

/**
 * One type may be the beginning of another, as `application/vnd.ms-powerpoint` is here. The order
 * does not matter, because the pattern must reach the end of the string and goes on to the longer
 * alternative.
 */
export const PRESENTATION_MIME_TYPES = anyOf([
  'application/vnd.oasis.opendocument.presentation',
  'application/vnd.oasis.opendocument.presentation-template',
  'application/vnd.ms-powerpoint',
  'application/vnd.ms-powerpoint.addin.macroenabled.12',
  'application/vnd.ms-powerpoint.presentation.macroenabled.12',
  'application/vnd.ms-powerpoint.slide.macroenabled.12',
  'application/vnd.ms-powerpoint.slideshow.macroenabled.12',
  'application/vnd.ms-powerpoint.template.macroenabled.12',
  'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  'application/vnd.openxmlformats-officedocument.presentationml.slide',
  'application/vnd.openxmlformats-officedocument.presentationml.slideshow',
  'application/vnd.openxmlformats-officedocument.presentationml.template',
]);

export const TABLE_FORMAT_TYPES: readonly string[] = [
  'CSV',
  'DBF',
  'DIF',
  'ODS',
  'PRN',
  'XLA',
  'XLAM',
  'XLS',
  'XLSB',
  'XLSM',
  'XLSX',
  'XLT',
  'XLTM',
  'XLTX',
  'XLW',
  'OTS',
];

/**
 * Not one entry for each format above: XLS, XLT and XLA, for example, are all commonly served as
 * `application/vnd.ms-excel`.
 */
export const TABLE_MIME_TYPES = anyOf([
  'text/csv',
  'application/vnd.dbf',
  'application/x-dbf',
  'application/x-dif',
  'application/vnd.oasis.opendocument.spreadsheet',
  'application/vnd.oasis.opendocument.spreadsheet-template',
  'application/vnd.ms-excel',
  'application/vnd.ms-excel.addin.macroenabled.12',
  'application/vnd.ms-excel.sheet.macroenabled.12',
  'application/vnd.ms-excel.sheet.binary.macroenabled.12',
  'application/vnd.ms-excel.template.macroenabled.12',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.template',
]);

export const SCHEME_FORMAT_TYPES: readonly string[] = ['PINTEL', 'SXD', 'STD', 'SDA'];

export const SCHEME_MIME_TYPES = anyOf([
  'application/x-pintel',
  'application/vnd.sun.xml.draw',
  'application/vnd.sun.xml.draw.template',
  'application/vnd.stardivision.draw',
]);
