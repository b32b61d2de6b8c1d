/*
 * Combines the facts parsed from a user agent with the processor and platform that the host names,
 * and answers yes-or-no questions about them. The system and browser checks look for a lowercase
 * part of the family name, so an unknown family, which is empty, gets false from each of them. The
 * declaration at the end adds the provider's key to the injector's PageServices, for typing only.
 */
import { parseUserAgent, type UserAgentFacts } from './parseUserAgent';

/** What the platform can do. Processor and platform come from the host, because the user agent lies about both. */
export class DeviceTypeProvider implements UserAgentFacts {
  readonly device: UserAgentFacts['device'];
  readonly os: UserAgentFacts['os'];
  readonly browser: UserAgentFacts['browser'];
  readonly archType?: string;
  readonly platformType?: string;

  constructor(host: { arch?: string; platform?: string }, userAgent = navigator.userAgent) {
    // The parentheses are needed: a statement that starts with a brace would be read as a block.
    ({ device: this.device, os: this.os, browser: this.browser } = parseUserAgent(userAgent));
    this.archType = host.arch;
    this.platformType = host.platform;
  }

  get isCurrentOsFamilyWindows(): boolean {
    return this.os.family.toLowerCase().includes('windows');
  }

  get isCurrentOsFamilyMacOs(): boolean {
    return this.os.family.toLowerCase().includes('mac os x');
  }

  get isCurrentArchTypeArm64(): boolean {
    return this.archType === 'arm64';
  }

  get isCurrentPlatformDarwin(): boolean {
    return this.platformType === 'darwin';
  }

  getBrowserFamily(): string {
    return this.browser.family.toLowerCase();
  }

  isCurrentBrowserFamilySafari(): boolean {
    return this.getBrowserFamily().includes('safari');
  }

  isCurrentBrowserFamilyChrome(): boolean {
    return this.getBrowserFamily().includes('chrome');
  }

  isCurrentBrowserFamilyFirefox(): boolean {
    return this.getBrowserFamily().includes('firefox');
  }
}

declare module '../injector' {
  interface PageServices {
    'device.type.provider': DeviceTypeProvider;
  }
}
