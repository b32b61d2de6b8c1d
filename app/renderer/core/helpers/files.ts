import {
  ATTACHMENT_TYPES,
  CHAT_FILE_COLORS,
  CHAT_MEDIA_TYPES,
  MESSAGE_TYPE,
  NERLODOCUMENT_TYPES,
  NERLODOCUMENT_TYPES_LOCALIZATION_KEYS,
  PDF_MIME_TYPE,
  PRESENTATION_MIME_TYPES,
  SCHEME_MIME_TYPES,
  TABLE_MIME_TYPES,
  TEXT_MIME_TYPES,
} from '../consts';
import { I18nStore, localizationManager } from '../i18n';
import { getCssPropertyValue } from './colors';
import { truncMiddleWithEllipses } from './plainText';

export type DocumentKind = keyof typeof NERLODOCUMENT_TYPES_LOCALIZATION_KEYS;

type MimeType = string | null | undefined;

const MEDIA_TYPES = new Map<unknown, number>([
  [ATTACHMENT_TYPES.AUDIO, CHAT_MEDIA_TYPES.AUDIO],
  [ATTACHMENT_TYPES.VIDEO, CHAT_MEDIA_TYPES.VIDEO],
  [ATTACHMENT_TYPES.PHOTO, CHAT_MEDIA_TYPES.PHOTO],
  [ATTACHMENT_TYPES.NERLODOCUMENT, CHAT_MEDIA_TYPES.NERLODOCUMENT],
]);

const FILE_CATEGORIES = [
  { pattern: TEXT_MIME_TYPES, kind: NERLODOCUMENT_TYPES.TEXT, color: CHAT_FILE_COLORS.TEXT },
  { pattern: TABLE_MIME_TYPES, kind: NERLODOCUMENT_TYPES.TABLE, color: CHAT_FILE_COLORS.TABLE },
  { pattern: PRESENTATION_MIME_TYPES, kind: NERLODOCUMENT_TYPES.PRESENTATION, color: CHAT_FILE_COLORS.PRESENTATION },
  { pattern: SCHEME_MIME_TYPES, kind: NERLODOCUMENT_TYPES.SCHEME, color: CHAT_FILE_COLORS.OTHER },
  { pattern: PDF_MIME_TYPE, kind: null, color: CHAT_FILE_COLORS.PDF },
];

const SIZE_UNIT_KEYS = ['unit-byte', 'unit-Kbyte', 'unit-Mbyte', 'unit-Gbyte', 'unit-Tbyte'];
/** They come after those, and are the same in every language. */
const HUGE_UNITS = ['PB', 'EB', 'ZB', 'YB'];
const FOLDER_BLOCK_BYTES = 4096;

function findCategory(mimeType: MimeType) {
  return FILE_CATEGORIES.find(({ pattern }) => pattern.test(mimeType?.toLowerCase() ?? ''));
}

export function getMessageMediaType(attachmentKind: string | null | undefined): number {
  return MEDIA_TYPES.get(attachmentKind) ?? CHAT_MEDIA_TYPES.FILE;
}

/** The attachment kind of a message's file. */
export function getMimeType(mimeType: MimeType, messageType: number = MESSAGE_TYPE.FILE): string | null {
  if (messageType === MESSAGE_TYPE.NERLODOCUMENT) return ATTACHMENT_TYPES.NERLODOCUMENT;
  if (messageType !== MESSAGE_TYPE.FILE) return null;
  const majorType = mimeType?.split('/')[0];
  const { AUDIO, VIDEO, PHOTO, FILE } = ATTACHMENT_TYPES;
  return [AUDIO, VIDEO, PHOTO].find((kind) => kind === majorType) ?? FILE;
}

export function getDocFormatForNerloDocument(mimeType: MimeType): DocumentKind | null {
  return findCategory(mimeType)?.kind ?? null;
}

export function getDocumentLocalizationKeyByType(kind: DocumentKind): { nominative: string; genitive: string } {
  const key = NERLODOCUMENT_TYPES_LOCALIZATION_KEYS[kind] ?? NERLODOCUMENT_TYPES_LOCALIZATION_KEYS.TEXT_DOCUMENT;
  // In Russian the form that follows "2" is the genitive singular.
  return {
    nominative: localizationManager.getPluralisation(key, 1),
    genitive: localizationManager.getPluralisation(key, 2),
  };
}

export function getColorForFile(mimeType: MimeType): string {
  return getCssPropertyValue(findCategory(mimeType)?.color ?? CHAT_FILE_COLORS.OTHER);
}

/** A dropped folder looks like a file without a type whose size is whole blocks. */
export function hasFolder({ type, size }: { type?: string; size: number }): boolean {
  return !type && size % FOLDER_BLOCK_BYTES === 0;
}

export function parseFileName(path: string | null | undefined): string {
  return path?.split(/[/\\]/).at(-1) ?? '';
}

/** Cuts the middle out of a long file name, so that its beginning and its extension stay. */
export function abbreviationFileHelper(fileName: string | null | undefined, maxLength?: unknown): string {
  return truncMiddleWithEllipses(fileName ?? '', typeof maxLength === 'number' ? maxLength : 30);
}

function measure(bytes: number, decimals: number): [size: number, unit: string, power: number] {
  const units = [...SIZE_UNIT_KEYS, ...HUGE_UNITS];
  const power = Math.max(
    0,
    units.findLastIndex((_, index) => bytes >= 1024 ** index),
  );
  const unit = units[power] ?? '';
  const size = Number((bytes / 1024 ** power).toFixed(decimals));
  return [size, power < SIZE_UNIT_KEYS.length ? localizationManager.get(unit) : unit, power];
}

const WHOLE = { useGrouping: false, maximumFractionDigits: 20 };
const write = (size: number) => size.toLocaleString(I18nStore.getState().language, WHOLE);

/** In the page's language, as "2 Bytes", "1.5 KB" or "1,5 КБ". Decimals of 0 count as 2. */
export function formatFileSize(bytes: number, decimals = 2): string {
  const [size, unit, power] = measure(Math.max(0, bytes || 0), decimals || 2);
  return `${write(size)} ${power > 0 ? unit : localizationManager.getPluralisation('byte-plural', size)}`;
}

/** A short size in the page's language; empty when there is nothing to show. */
export function bytesToSize(bytes: number | null | undefined): string {
  if (!bytes || bytes < 0 || !Number.isFinite(bytes)) return '';
  const [size, unit] = measure(bytes, 1);
  return `${write(size)} ${unit}`;
}
