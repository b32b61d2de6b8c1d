export const APP_TYPE = { DEFAULT: 0, NERLO: 1 } as const;

/** The names under which the suite lists its cloud storage, its diagram editor and this messenger. */
export const OMBRA_MODULES = { OMBRA: 'Ombra', PINTEL: 'Pintel', CORDO: 'Cordo' } as const;

export const PAGES = {
  LOGIN: 'login',
  JOIN: 'join',
  CALLS: 'calls',
  CHATS: 'chats',
  CONTACTS: 'contacts',
  AUTO_LOGIN: 'login/auto',
  SERVER: 'login/server',
} as const;

export const PAGE_NAMES = { CHATS: 'chats', CALLS: 'calls', CONTACTS: 'contacts' } as const;

export const PlatformTarget = { Windows: 'win32', Linux: 'linux', Darwin: 'darwin' } as const;

export const DEVICE_TYPES = { TABLET: 'Tablet', MOBILE: 'Mobile' } as const;

export const OS_FAMILIES = { ANDROID: 'Android', IOS: 'iOS' } as const;

/** The devices that have a mobile client. */
export const AVAILABLE_DEVICES = [
  { device: DEVICE_TYPES.MOBILE, os: OS_FAMILIES.ANDROID },
  { device: DEVICE_TYPES.TABLET, os: OS_FAMILIES.ANDROID },
  { device: DEVICE_TYPES.MOBILE, os: OS_FAMILIES.IOS },
] as const;
