/*
 * Derives device type, system, browser and model from a user agent by trying ordered rules. The
 * first rule that matches names the fact, so a row's position matters as much as its pattern. The
 * flags isMobile and isDesktop are worked out once, when the module loads, so importing it needs a
 * navigator.
 */
import { DEVICE_TYPES, OS_FAMILIES } from '../consts';

/** Whatever the text doesn't tell is the empty text. */
export interface UserAgentFacts {
  device: { type: string; manufacturer: string; model: string };
  os: { family: string };
  browser: { family: string };
}

type Rules = [pattern: RegExp, name: string][];

// The first match counts: nearly every browser also claims to be those below it.
const BROWSERS: Rules = [
  [/Edg(?:e|A|iOS)?\//, 'Edge'],
  [/OPR\//, 'Opera'],
  [/Firefox\/|FxiOS\//, 'Firefox'],
  [/Chrom(?:e|ium)\/|CriOS\//, 'Chrome'],
  [/Safari\//, 'Safari'],
];

/**
 * Android also writes "Linux" and an iPhone "like Mac OS X", so their rows come before those two.
 */
const SYSTEMS: Rules = [
  [/Windows/, 'Windows'],
  [/Android/, OS_FAMILIES.ANDROID],
  [/iPhone|iPad|iPod/, OS_FAMILIES.IOS],
  [/Mac OS X/, 'Mac OS X'],
  [/Linux|X11/, 'Linux'],
];

/**
 * An iPad may also say "Mobile", so its row comes before the phones; Android without that word is
 * a tablet.
 */
const DEVICES: Rules = [
  [/\bWatch\b/i, 'Wearable'],
  [/iPad|Tablet/, DEVICE_TYPES.TABLET],
  [/Mobile|iPhone|iPod/, DEVICE_TYPES.MOBILE],
  [/Android/, DEVICE_TYPES.TABLET],
  [/Windows|Macintosh|Linux|X11/, 'Desktop'],
];

export function parseUserAgent(userAgent: string = navigator.userAgent): UserAgentFacts {
  const firstOf = (rules: Rules) => rules.find(([pattern]) => pattern.test(userAgent))?.[1] ?? '';
  const appleModel = /iPhone|iPad|iPod|Macintosh/.exec(userAgent)?.[0];
  // "Android 14; K Build/1)" gives "K": the build suffix is dropped.
  const androidModel = /Android [\d.]+; ([^;)]+?)(?: Build\/[^;)]*)?[;)]/.exec(userAgent)?.[1];
  return {
    device: {
      type: firstOf(DEVICES),
      manufacturer: appleModel ? 'Apple' : '',
      model: appleModel ?? androidModel ?? '',
    },
    os: { family: firstOf(SYSTEMS) },
    browser: { family: firstOf(BROWSERS) },
  };
}

/**
 * Broader than the type for phones: the second test also takes in Android tablets and iPads.
 */
export function isMobileUserAgent(userAgent: string): boolean {
  return (
    ['Wearable', DEVICE_TYPES.MOBILE].includes(parseUserAgent(userAgent).device.type) ||
    /android|iphone|kindle|ipad|ipod|webos|blackberry|windows phone/i.test(userAgent)
  );
}

export const isMobile = isMobileUserAgent(navigator.userAgent);
export const isDesktop = !isMobile;
