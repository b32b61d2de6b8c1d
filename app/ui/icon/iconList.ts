/*
 * Gathers the icon maps into one table, from which a registry finds an icon by namespace and name.
 * The keys are the public namespaces, and the type of valid namespaces is derived from them, so
 * the table is the one place to edit.
 */
import type { IconMap } from './iconTypes';
import { actions } from './maps/actions';
import { browsers } from './maps/browsers';
import { callDropMenu, callsHistoryTypes, connectionQuality, dialer, headingTools } from './maps/callControls';
import { chatDetails } from './maps/chatDetails';
import { conferenceTools } from './maps/conferenceTools';
import { conferenceToolsMini } from './maps/conferenceToolsMini';
import { audioPlayer, check, hintArrow, moreInfo, radio, select, toast, ui } from './maps/controls';
import { documents } from './maps/documents';
import { dropMenu } from './maps/dropMenu';
import { emojiCategory } from './maps/emojiCategory';
import { infoPanel } from './maps/infoPanel';
import { keyboardPanel } from './maps/keyboardPanel';
import { logo } from './maps/logo';
import { media } from './maps/media';
import { memberRole } from './maps/memberRole';
import { ombra } from './maps/ombra';
import { participantMedia } from './maps/participantMedia';
import { settings } from './maps/settings';
import { sidebar } from './maps/sidebar';
import { userAvatar } from './maps/userAvatar';

/**
 * `satisfies` checks the maps but keeps the exact keys, which an annotation as `Record` would
 * widen to `string`. The same map serves `select` and `ui.select`, and the dot is a plain part of
 * the key.
 */
export const iconList = {
  conferenceToolsMini,
  conferenceTools,
  connectionQuality,
  callsHistoryTypes,
  callDropMenu,
  participantMedia,
  settings,
  actions,
  dropMenu,
  emojiCategory,
  audioPlayer,
  sidebar,
  infoPanel,
  chatDetails,
  media,
  'keyboard-panel': keyboardPanel,
  logo,
  dialer,
  ombra,
  headingTools,
  hintArrow,
  userAvatar,
  memberRole,
  moreInfo,
  select,
  check,
  ui,
  'ui.select': select,
  'ui.radio': radio,
  browsers,
  documents,
  toast,
} as const satisfies Record<string, IconMap>;

export type IconNamespace = keyof typeof iconList;
