import * as z from 'zod/mini';

const address = z.object({ Url: z.string() });
export const DocumentServerDtoSchema = address;
export const ProfileUrlDtoSchema = address;
export const WebSiteDtoSchema = address;

export const ModuleUrlDtoSchema = z.object({
  Name: z.string(),
  Title: z.nullable(z.string()),
  Url: z.string(),
  Icon: z.nullable(z.string()),
  HasAccess: z.boolean(),
  ShowItem: z.boolean(),
});

export const ModuleSettingsDtoSchema = z.object({
  ModuleUrls: z.array(ModuleUrlDtoSchema),
  ModulesAccess: z.array(z.string()),
});

export const DocumentSettingsDtoSchema = z.object({
  AppType: z.string(),
  AuthType: z.string(),
  IsCrypt: z.boolean(),
  UserId: z.int(),
  DocumentServer: DocumentServerDtoSchema,
  ModuleSettings: ModuleSettingsDtoSchema,
  ProfileUrl: ProfileUrlDtoSchema,
  WebSite: WebSiteDtoSchema,
});
export type DocumentSettingsDto = z.infer<typeof DocumentSettingsDtoSchema>;
