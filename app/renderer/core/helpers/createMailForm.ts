import { appStateManager } from '../app-state';
import { buildInfo, config } from '../config';
import { parseUserAgent } from '../device';
import { localizationManager } from '../i18n';
import { getSession } from './session';

function line(labelKey: string, value: string | number | null | undefined): string {
  return `${localizationManager.get(labelKey)}: ${value ?? ''}`;
}

function composeBody(): string {
  const session = getSession();
  const user = session.getUserJSON();
  const organization = appStateManager.getSingleOrgInfo()?.enabled ? '' : user?.companyName;
  const { browser, os, device } = parseUserAgent();
  const { deviceMemory } = navigator as { deviceMemory?: number };

  const buildDate = new Date(buildInfo.createBuild).toLocaleDateString(localizationManager.getLanguage());

  const facts = [
    line('server', session.getServer()),
    organization ? line('organization', organization) : '',
    line('login', user?.userid),
    line('app-version', `${buildInfo.version} (${buildDate})`),
    line('browser', browser.family),
    '',
    line('device', [device.type, device.manufacturer, device.model].join(' ')),
    line('OS-type', os.family),
    line('device-RAM', deviceMemory),
  ];
  // The empty lines at the top are where the user describes the problem.
  return `\n\n\n${facts.join('\n')}`;
}

/** A "mailto:" link to the support mailbox, filled with what support would ask first. */
export function createMailForm(): string {
  const subject = encodeURIComponent(localizationManager.get('problem-with-app'));
  return `mailto:${encodeURI(config.TechSupportMail)}?subject=${subject}&body=${encodeURIComponent(composeBody())}`;
}
