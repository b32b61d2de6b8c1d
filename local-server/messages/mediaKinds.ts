import { z } from 'zod';
import { WholeNumber } from '../core';
import { MESSAGE_TYPE } from './content';

export const MEDIA_KIND = { photo: 1, file: 2, audio: 3, video: 4, document: 5, link: 6 } as const;

export type MediaKind = (typeof MEDIA_KIND)[keyof typeof MEDIA_KIND];

export const MediaKindField = WholeNumber.pipe(z.literal(Object.values(MEDIA_KIND)));

/** An address in the text, and words that lead to one. */
const LINK_ENTITIES = '3, 12';
const IS_FILE = `content ->> '$.type' = ${MESSAGE_TYPE.file}`;
const MAJOR_TYPE = "substr(coalesce(content ->> '$.file.file.mimeType', ''), 1, 6)";

/** Conditions on a row of `messages`. A file with a link in its caption is of two kinds. */
export const IS_OF_KIND: Record<MediaKind, string> = {
  [MEDIA_KIND.photo]: `${IS_FILE} AND ${MAJOR_TYPE} = 'image/'`,
  [MEDIA_KIND.audio]: `${IS_FILE} AND ${MAJOR_TYPE} = 'audio/'`,
  [MEDIA_KIND.video]: `${IS_FILE} AND ${MAJOR_TYPE} = 'video/'`,
  [MEDIA_KIND.file]: `${IS_FILE} AND ${MAJOR_TYPE} NOT IN ('image/', 'audio/', 'video/')`,
  [MEDIA_KIND.document]: `content ->> '$.type' = ${MESSAGE_TYPE.document}`,
  [MEDIA_KIND.link]: `EXISTS (SELECT 1 FROM json_each(content, '$.entities') WHERE value ->> 'type' IN (${LINK_ENTITIES}))`,
};
