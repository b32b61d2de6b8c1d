/**
 * Builds a settings record of the suite around the given modules, keeping their order. Each module
 * is laid over defaults that grant access and show the item, so a caller names only what differs:
 * `{ Name: 'Mail', HasAccess: false }` still has an address and `ShowItem: true`.
 */
export function suiteSettingsWith(modules: object[]) {
  const site = { Url: 'https://suite.example' };
  const usual = { ...site, Name: '', Title: null, Icon: null, HasAccess: true, ShowItem: true };
  return {
    ...{ AppType: '', AuthType: '', IsCrypt: false, UserId: 1, DocumentServer: site, ProfileUrl: site, WebSite: site },
    ModuleSettings: { ModuleUrls: modules.map((module) => ({ ...usual, ...module })), ModulesAccess: [] },
  };
}
