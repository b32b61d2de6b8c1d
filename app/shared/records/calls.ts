import * as z from 'zod/mini';

const text = z.nullish(z.string().check(z.maxLength(4096)));

/** Which call a press was meant for: while it was on its way, another may have begun to ring. */
export const confIdSchema = text;

const conferenceTexts = {
  confId: confIdSchema,
  confName: text,
  confAvatar: text,
  confType: text,
  confIsPrivate: z.nullish(z.boolean()),
  confUsersCount: text,
  callName: text,
  callParticipants: text,
};

/** `confAvatar` is a path below the server's avatar endpoint. */
export const callRequestSchema = z.object({ ...conferenceTexts, confIsIncoming: z.nullish(z.boolean()) });
export type CallRequest = z.infer<typeof callRequestSchema>;

/** `confAvatar` is an absolute address. */
export const conferenceDataSchema = z.object(conferenceTexts);
export type ConferenceData = z.infer<typeof conferenceDataSchema>;

export enum CaptureCommandName {
  RenderStartShare = 'render-start-share',
  StartShare = 'start-share',
  CancelShare = 'cancel-share',
  /** The conference no longer waits for a choice, and gets no answer. */
  WithdrawShare = 'withdraw-share',
}

/** Any command passes, so that the host can warn about an unknown one by name. */
export const captureCommandSchema = z.object({
  command: z.string().check(z.maxLength(100)),
  captureId: z.optional(z.string().check(z.maxLength(4096))),
  isSoundEnabled: z.optional(z.boolean()),
});
export type CaptureCommand = z.infer<typeof captureCommandSchema>;

const thumbnailEdge = z.number().check(z.gte(0), z.lte(4096));
export const captureSourceOptionsSchema = z.object({
  types: z.array(z.enum(['screen', 'window'])),
  thumbnailSize: z.optional(z.object({ width: thumbnailEdge, height: thumbnailEdge })),
});
export type CaptureSourceOptions = z.infer<typeof captureSourceOptionsSchema>;

export interface CaptureSourceRecord {
  id: string;
  name: string;
  /** Empty for a window. */
  display_id: string;
  thumbnailDataUrl: string;
}

export interface DisplayRecord {
  id: number | string;
}

export const mediaKindSchema = z.enum(['microphone', 'camera', 'screen']);
export type MediaKind = z.infer<typeof mediaKindSchema>;
export type MediaAccessStatus = 'not-determined' | 'granted' | 'denied' | 'restricted' | 'unknown';
