import type { IconMap } from './iconTypes';
import { logo } from './maps/logo';
import { ombra } from './maps/ombra';

export const iconList = {
  conferenceToolsMini: {},
  conferenceTools: {},
  connectionQuality: {},
  callsHistoryTypes: {},
  callDropMenu: {},
  participantMedia: {},
  settings: {},
  actions: {},
  dropMenu: {},
  emojiCategory: {},
  audioPlayer: {},
  sidebar: {},
  infoPanel: {},
  chatDetails: {},
  media: {},
  'keyboard-panel': {},
  logo,
  dialer: {},
  ombra,
  headingTools: {},
  hintArrow: {},
  userAvatar: {},
  memberRole: {},
  moreInfo: {},
  select: {},
  check: {},
  ui: {},
  'ui.select': {},
  'ui.radio': {},
  browsers: {},
  documents: {},
  toast: {},
} as const satisfies Record<string, IconMap>;

export type IconNamespace = keyof typeof iconList;
