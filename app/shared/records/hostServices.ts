import * as z from 'zod/mini';

export const downloadRequestSchema = z.object({
  files: z.array(z.object({ url: z.string(), name: z.string(), size: z.number() })),
  size: z.number(),
});
export type DownloadRequest = z.infer<typeof downloadRequestSchema>;

export const AutoLogin = {
  ByConfigFileWithServerAndOrganization: 'by-config-file-with-server-and-organization',
  ByConfigFileWithServerWithSingleOrganization: 'by-config-file-with-server-with-single-organization',
  ByEnvironmentVariableWithServerAndOrganization: 'by-environment-variables-with-server-and-organization',
  ByEnvironmentVariableWithServerWithSingleOrganization:
    'by-environment-variables-with-server-with-single-organization',
} as const;

export type AutoLoginMethodType = (typeof AutoLogin)[keyof typeof AutoLogin];

export interface AutoLoginMethod {
  type: AutoLoginMethodType;
  server: string;
  organization?: string;
}

export interface AutoLoginMethodError {
  type: AutoLoginMethodType;
  error: string;
}
