import * as z from 'zod/mini';

export const autoLoginByServerAndOrganizationSchema = z.strictObject({ server: z.url(), organization: z.string() });

export const autologinByServerWithSingleOrganization = z.strictObject({
  server: z.url(),
  organization: z.optional(z.string()),
});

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
