import * as z from 'zod/mini';

export const NOTICE_TEXT_LIMIT = 1000;

const text = z.string().check(z.maxLength(NOTICE_TEXT_LIMIT));
const id = z.nullish(z.string().check(z.maxLength(256)));

/** What a notification is about. It comes back with the click, so a page that has reloaded since can still follow it. */
export const noticeSubjectSchema = z.object({
  tag: id,
  data: z.optional(
    z.object({
      roomID: id,
      messageToGo: z.optional(z.object({ created: z.nullish(z.number()), localID: id, _id: id, userID: id })),
    }),
  ),
});

export const pageNoticeSchema = z.object({
  title: text,
  body: text,
  /** A PNG file. */
  iconBase64: z.optional(z.string().check(z.maxLength(256 * 1024))),
  subject: noticeSubjectSchema,
});

export type NoticeSubject = z.infer<typeof noticeSubjectSchema>;
export type PageNotice = z.infer<typeof pageNoticeSchema>;
