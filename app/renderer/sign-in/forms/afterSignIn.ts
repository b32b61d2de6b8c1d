import type { LinkRecord } from '../../connection/rest';
import { loginUserManager, mediaCheck } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { PAGES, USER_TYPES } from '../../core/consts';
import { forceNavigate, navigate, pageAddress, pendingCorporateSignIn, takeRedirectUrl } from '../../core/navigation';
import { fetchRoomInfo } from '../../records/rooms';

export interface LinkData extends LinkRecord {
  /** The link's id. The plain sign-in page has none. */
  url?: string;
  server?: string;
}

/** Leads on from a filled session. Answers false when the whole page is being replaced by a stored address. */
export function afterSignIn({ url, link }: LinkData, hasChats?: boolean): boolean {
  // The result of a corporate window that is still open would put another user behind this one's page.
  pendingCorporateSignIn.finish();

  const redirectUrl = takeRedirectUrl();
  if (redirectUrl) {
    pageAddress.replace(redirectUrl);
    return false;
  }

  mediaCheck.noteSignIn();
  const route = location.hash.slice(1);
  // A link that was opened during the sign-in is still being checked, and the way to the chats would drop it.
  // A guest stays: another link would sign them out for good.
  if (loginUserManager.getUserType() === USER_TYPES.DEFAULT && isOtherLink(route, url)) {
    forceNavigate(route);
    return true;
  }
  if (url) fetchRoomInfo(url, link?.byApproveAccess);
  appStateManager.restoreAppState(() => navigate(hasChats ? PAGES.CHATS : PAGES.CONTACTS));
  return true;
}

function isOtherLink(route: string, url = ''): boolean {
  const [path = ''] = route.split('?');
  return path.startsWith(`${PAGES.JOIN}/`) && path !== `${PAGES.JOIN}/${encodeURIComponent(url)}`;
}
