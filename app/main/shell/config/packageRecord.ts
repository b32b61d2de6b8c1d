import * as z from 'zod/mini';

export const PACKAGE_RECORD_FILE = 'package.json';
/** Starts an installed application, and lies beside its folder. */
export const LAUNCHER_FILE = 'nerlo-cordo';

const packageRecordSchema = z.object({
  name: z.optional(z.string()),
  appId: z.string(),
  version: z.string(),
  buildNumber: z.optional(z.string()),
  buildTime: z.string(),
  desktopBuildType: z.enum(['production', 'development']),
  packaged: z.optional(z.boolean()),
});

/** What the build wrote into the application folder. */
export type PackageRecord = z.infer<typeof packageRecordSchema>;

export function parsePackageRecord(bytes: Buffer): PackageRecord {
  try {
    return z.parse(packageRecordSchema, JSON.parse(bytes.toString()));
  } catch (cause) {
    throw new Error(`The application's ${PACKAGE_RECORD_FILE} is damaged: install or build it again.`, { cause });
  }
}
