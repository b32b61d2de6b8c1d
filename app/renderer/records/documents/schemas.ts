/*
 * Describes a document and its links, with the document's type inferred from the schema so that
 * the two cannot drift apart.
 */
import * as z from 'zod/mini';

export const NerloDocumentLinkDtoSchema = z.object({
  /** The link's `uid`. */
  id: z.string(),
  accessType: z.number(),
  expirationDate: z.nullish(z.number()),
  hasPassword: z.number(),
});

export const NerloDocumentDtoSchema = z.object({
  id: z.number(),
  mimeType: z.string(),
  name: z.string(),
  links: z.array(NerloDocumentLinkDtoSchema),
});

export type NerloDocumentDto = z.infer<typeof NerloDocumentDtoSchema>;
