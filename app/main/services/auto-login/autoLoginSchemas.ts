/*
 * Validates presets of unknown shape and either returns them typed or throws an error that carries
 * zod's list of issues. The two schemas differ only in whether the organisation is required; both
 * are strict, so a further member such as "port" is refused.
 */
import * as z from 'zod/mini';
import { parseServerAddress } from '../../../shared/serverAddress';

/** The page's own rule: to any looser one, "im.example:8443" is an address with the scheme "im.example". */
const server = z.string().check(z.refine(parseServerAddress, 'The server is no web address'));

export const autoLoginByServerAndOrganizationSchema = z.strictObject({ server, organization: z.string() });

/**
 * Accepts whatever the schema above accepts, and { server } alone as well.
 */
export const autologinByServerWithSingleOrganization = z.strictObject({
  server,
  organization: z.optional(z.string()),
});

/**
 * Taken from the looser schema so that it fits both results; users must expect a missing
 * organisation.
 */
export type Preset = z.infer<typeof autologinByServerWithSingleOrganization>;

export class AutoLoginServiceError extends Error {
  override name = 'AutoLoginServiceError';

  constructor(
    message: string,
    readonly data: unknown[],
  ) {
    super(message);
  }
}

function validate(schema: z.core.$ZodType<Preset>, content: unknown, failure: string): Preset {
  const result = z.safeParse(schema, content);
  // The issues travel with the error so that the service can log which member failed.
  if (!result.success) throw new AutoLoginServiceError(failure, result.error.issues);
  return result.data;
}

export function validateServerAndOrganization(content: unknown): Preset {
  return validate(autoLoginByServerAndOrganizationSchema, content, 'Failed while trying to validate by using scheme');
}

export function validateServerOnly(content: unknown): Preset {
  return validate(
    autologinByServerWithSingleOrganization,
    content,
    'Failed while trying to validate file by using scheme',
  );
}
