/*
 * Asks the server to describe the page behind a link, and checks the answer against a schema from
 * which the `LinkPreviewDto` type is derived.
 */
import * as z from 'zod/mini';
import { buildSettings } from '../../shared/buildSettings';
import { privateV2ApiClient, responseContract } from '../connection/http';

/** Links are tried in turn, so one whose page never answers would hold up the rest. */
const ANSWER_LIMIT_MS = 15_000;

/**
 * A field may be absent, but null does not pass.
 */
const text = z.optional(z.string());

const OgImageDtoSchema = z.object({ type: text, url: z.string() });

/**
 * A page may name one image or several, so readers must cope with both shapes.
 */
const images = z.optional(z.union([z.array(OgImageDtoSchema), OgImageDtoSchema]));

const LinkPreviewDtoSchema = z.object({
  charset: text,
  favicon: text,
  fbAppId: text,
  ogTitle: text,
  ogDescription: text,
  ogSiteName: text,
  ogType: text,
  ogLocale: text,
  ogUrl: text,
  ogImage: images,
  twitterTitle: text,
  twitterDescription: text,
  twitterSite: text,
  twitterCard: text,
  twitterImage: images,
  requestUrl: text,
  success: z.optional(z.boolean()),
});

export type LinkPreviewDto = z.output<typeof LinkPreviewDtoSchema>;

export const linkApi = {
  // A passed `signal` reaches the client with the rest of the request, so the caller can cancel
  // it.
  getPreviewQuery: (request: { params: { previewUrl: string }; signal?: AbortSignal }) =>
    privateV2ApiClient
      .get('link-preview/', {
        ...request,
        headers: { 'application-token': buildSettings.applicationToken },
        timeout: ANSWER_LIMIT_MS,
      })
      .then(responseContract(LinkPreviewDtoSchema)),
};
