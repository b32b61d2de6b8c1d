/*
 * Builds the menu of a room's invitation link: copying the link, copying an invitation text, and
 * removing the link. Which entries are offered is settled when the list is built, from the
 * viewer's user type and admin rights, whereas the link and the text are taken from the chat only
 * on a click, so they are current then.
 */
import { loginUserManager } from '../../connection/session';
import { MEMBERS_MENU_OPTIONS, USER_TYPES } from '../../core/consts';
import { getInvitationByLinkText } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { copyText } from '../access/copyText';
import { removeLink } from '../access/removeLink';
import type { LinkMenuOptions, MemberMenuEntry } from './MemberMenuEntry';

export function linkEntries(options: LinkMenuOptions): MemberMenuEntry[] {
  const { model: chat, $targetEl, accessRequestsCount, checkCurrentUserAdmin } = options;
  // A null or empty text is not copied. The DOM element itself is passed along, not its jQuery
  // wrapper.
  const copy = (text: string | null) => text && copyText(text, $targetEl[0]);
  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  return [
    {
      option: MEMBERS_MENU_OPTIONS.COPY_LINK,
      title: localizationManager.get('link-context-menu-item-copy-link'),
      icon: { iconType: 'copy', iconNamespace: 'dropMenu' },
      isOffered: true,
      action: () => copy(chat.getExternalLink()),
    },
    {
      option: MEMBERS_MENU_OPTIONS.COPY_LINK_INVITATION,
      title: localizationManager.get('link-context-menu-item-copy-invitation'),
      icon: { iconType: 'copy-invite', iconNamespace: 'actions', iconClass: 'svg-icon__copy--disabled' },
      isOffered: !isGuest,
      action: () => copy(getInvitationByLinkText(chat)),
    },
    {
      option: MEMBERS_MENU_OPTIONS.REMOVE_LINK,
      title: localizationManager.get('link-context-menu-item-remove-link'),
      icon: { iconType: 'delete', iconNamespace: 'dropMenu' },
      isDanger: true,
      isOffered: !isGuest && checkCurrentUserAdmin(),
      action: () => removeLink(chat, accessRequestsCount),
    },
  ];
}
