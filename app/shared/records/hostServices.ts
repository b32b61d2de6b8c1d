import * as z from 'zod/mini';

export const downloadRequestSchema = z.object({
  files: z.array(z.object({ url: z.string(), name: z.string(), size: z.number() })),
  size: z.number(),
});
export type DownloadRequest = z.infer<typeof downloadRequestSchema>;

export type AutoLoginMethodType =
  | 'by-config-file-with-server-with-single-organization'
  | 'by-config-file-with-server-and-organization'
  | 'by-environment-variables-with-server-with-single-organization'
  | 'by-environment-variables-with-server-and-organization';

export interface AutoLoginMethod {
  type: AutoLoginMethodType;
  server: string;
  organization?: string;
}

export interface AutoLoginMethodError {
  type: AutoLoginMethodType;
  error: string;
}
