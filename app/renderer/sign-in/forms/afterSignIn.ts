import type { LinkRecord } from '../../connection/rest';
import { mediaCheck } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { PAGES } from '../../core/consts';
import { navigate, pageAddress, pendingCorporateSignIn, takeRedirectUrl } from '../../core/navigation';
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
  if (url) fetchRoomInfo(url, link?.byApproveAccess);
  appStateManager.restoreAppState(() => navigate(hasChats ? PAGES.CHATS : PAGES.CONTACTS));
  return true;
}
