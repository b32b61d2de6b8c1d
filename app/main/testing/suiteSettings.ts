import type { DocumentSettingsDto } from '../../shared/records';

/** The record that the page gives the host for a suite with these modules, by name and address. */
export function suiteSettings(modules: Record<string, string>): DocumentSettingsDto {
  const site = { Url: 'https://suite.example' };
  return {
    AppType: 'suite',
    AuthType: 'key',
    IsCrypt: false,
    UserId: 7,
    DocumentServer: site,
    ProfileUrl: site,
    WebSite: site,
    ModuleSettings: {
      ModuleUrls: Object.entries(modules).map(([Name, Url]) => ({
        Name,
        Url,
        Title: null,
        Icon: null,
        HasAccess: true,
        ShowItem: true,
      })),
      ModulesAccess: Object.keys(modules),
    },
  };
}
