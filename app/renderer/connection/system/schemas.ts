/*
 * Describes the server info and feature answers as schemas, from which the types are inferred, so
 * that check and type cannot drift apart. Each field is required, and one wrong type refuses the
 * whole answer.
 */
import * as z from 'zod/mini';

export const ServerInfoDtoSchema = z.object({
  version: z.string(),
  artifact: z.string(),
  name: z.string(),
  group: z.string(),
  time: z.string(),
});
export type ServerInfo = z.infer<typeof ServerInfoDtoSchema>;

export const FeatureAttributesDtoSchema = z.record(z.string(), z.unknown());

/**
 * Both switches are integers, 0 for off, and a boolean would be refused.
 */
export const FeatureDtoSchema = z.object({
  name: z.string(),
  enabled: z.int(),
  available: z.int(),
  attributes: FeatureAttributesDtoSchema,
});
export type FeatureDto = z.infer<typeof FeatureDtoSchema>;

export const FeaturesDtoSchema = z.array(FeatureDtoSchema);

export const FeatureName = {
  NERLO_DOCUMENTS: 'nerlo-documents',
  LDAP: 'ldap',
  NERLO: 'nerlo',
  TELEPHONY: 'telephony',
  CALLING: 'calling',
  SINGLEORG: 'singleorg',
  HIDE_INTERNAL_LOGIN: 'hide-internal-login',
  NERLO_OAUTH2: 'nerlo-oauth2',
  UPLOADING: 'uploading',
  MAILSERVER: 'mailserver',
  REMOTE: 'remote',
  MESSAGING: 'messaging',
} as const;
