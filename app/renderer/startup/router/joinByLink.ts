import { IpcTemporaryStorageEvent } from '../../../shared/channels/names';
import { endsSession, type LinkRecord, type RequestFailure, userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { ask, tell } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import {
  LocalStorageLink,
  linkExpiredError,
  linkNotValidError,
  PAGES,
  PREVIOUS_SESSION_KEY,
  socketInvalidInputData,
  USER_TYPES,
} from '../../core/consts';
import { hostIpc } from '../../core/host';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { forceNavigate, navigate } from '../../core/navigation';
import { localStorageManager } from '../../core/storage';
import { fetchRoomInfo, loginByLinkState, showLinkOpening } from '../../records/rooms';
import { leaveCall } from '../endSession';
import type { RouterHost } from './RouterHost';

const ALERT_MS = 5000;
const joinTexts = createI18nModule({
  title: { ru: 'Вас больше нет в этом чате', en: 'You are no longer in this chat' },
  message: {
    ru: 'По ссылке можно войти в него снова, но как новый гость: остальные ваши чаты исчезнут. Войти?',
    en: 'The link lets you in again, but as a new guest: your other chats will be gone. Do you want to join?',
  },
});
const removedGuestText: ReturnType<typeof joinTexts>['t'] = (key) => joinTexts().t(key);

const isInnerUser = () => loginUserManager.getUserType() === USER_TYPES.DEFAULT;

/** A join link that the host was asked to open. */
export async function handleSigninByLink(router: RouterHost, server: string, token: string): Promise<void> {
  if (!isServerAddress(server) || !token) {
    showDeepLinkError();
    return;
  }
  const openJoinPage = () => openJoinRoute(token, server);

  if (server === loginUserManager.getServer()) {
    openJoinPage();
  } else if (!loginUserManager.isAuthorized()) {
    switchServer(router, server, openJoinPage);
  } else {
    const mayLeave = await ask({
      title: localizationManager.get('deeplink-connect-to-another-server-title'),
      subtitle: server,
      message: localizationManager.get('deeplink-connect-to-another-server-message'),
      answers: [{ title: localizationManager.get('yes') }],
    });
    if (!mayLeave) return;
    keepSessionForTheWayBack();
    // While there is a line to this server: the open chat's draft and the end of a call go out over it.
    router.leaveSession();
    leaveCall();
    // The page points at the link's server by then, and a sign-out request would hand it this session's token.
    switchServer(router, server, () => router.forgetSession(openJoinPage, false));
  }
}

export function showDeepLinkError(): void {
  void tell({
    title: localizationManager.get('error'),
    message: localizationManager.get('deeplink-parsing-error'),
    isForSignIn: true,
    isAlert: true,
    duration: ALERT_MS,
  });
}

/** The join route: opens the link's room for a user whom the link fits, and the join page for everybody else. */
export async function showLinkJoinPage(router: RouterHost, linkUrl: string, server?: string): Promise<void> {
  const showJoinPage = (linkData: object, isLinkExpired: boolean) => {
    if (router.restoreSession()) router.handleUserLogout();
    router.showJoinPage({ linkUrl, linkData, isLinkExpired, server });
  };

  // Whoever signed in while the link was being checked: the form would stand there as if nothing had happened.
  if (router.restoreSession()) router.leaveSignIn();

  let record: LinkRecord;
  try {
    const answer = await router.requests.send<LinkRecord>((...on) => {
      const check = userApiService.checkSignLinkInfo(linkUrl, ...on);
      showLinkOpening(check);
      return check;
    });
    record = answer ?? {};
  } catch (failure) {
    const { status = 0, responseJSON } = failure as RequestFailure;
    const code = responseJSON?.errCode ?? status;
    const errorCode = code === socketInvalidInputData ? linkNotValidError : code;
    // An outage says nothing about the link, and a guest who is signed out can only come back as another one.
    if (router.restoreSession() && (isInnerUser() || !endsSession(failure as RequestFailure)))
      showErrorInChats(errorCode);
    else showJoinPage({ status, responseJSON, errorCode }, true);
    return;
  }

  if (!router.restoreSession() || !fitsSession(record)) {
    showJoinPage({ ...record, errorCode: linkExpiredError }, Boolean(record.hasExpired));
  } else if (record.hasExpired) {
    showErrorInChats(linkExpiredError);
  } else {
    navigate(PAGES.CHATS);
    // The link admits only new guests.
    const joinAnew = () => router.handleUserLogout(() => openJoinRoute(linkUrl, server));
    const askRemovedGuest = async () => {
      const mayJoin = await ask({
        title: removedGuestText('title'),
        message: removedGuestText('message'),
        answers: [{ title: localizationManager.get('yes') }],
      });
      if (mayJoin) joinAnew();
    };
    fetchRoomInfo(record.link?.url, record.link?.byApproveAccess, askRemovedGuest);
  }
}

function openJoinRoute(token: string, server?: string): void {
  forceNavigate(`${PAGES.JOIN}/${encodeURIComponent(token)}${server ? `?${server}` : ''}`);
}

function fitsSession({ link }: LinkRecord): boolean {
  if (!isInnerUser()) return isSameText(localStorageManager.getRecord(LocalStorageLink)?.linkUrl, link?.url);
  return (
    Boolean(appStateManager.getSingleOrgInfo()?.enabled) ||
    isSameText(loginUserManager.getOrganization()?._id, link?.organizationId)
  );
}

function isSameText(one: unknown, other: unknown): boolean {
  return one !== undefined && one !== null && String(one) === String(other);
}

/** The main layout shows the stored code as soon as it is drawn. */
function showErrorInChats(code: number): void {
  loginByLinkState.merge({ isLinkExpired: code });
  navigate(PAGES.CHATS);
}

function switchServer(router: RouterHost, server: string, onSwitched: () => void): void {
  eventBus.once(APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, () => {
    // The link may take long to check, and a password typed meanwhile would go to its server.
    router.leaveSignIn();
    onSwitched();
  });
  loginUserManager.setServer(server);
}

function keepSessionForTheWayBack(): void {
  const session = {
    server: loginUserManager.getServer(),
    user: loginUserManager.getUserJSON(),
    token: loginUserManager.getToken(),
    refreshToken: loginUserManager.getRefreshToken(),
    organization: loginUserManager.getOrganization(),
    ascKey: loginUserManager.getAscKey(),
  };
  hostIpc.sendSync(IpcTemporaryStorageEvent.setValue, PREVIOUS_SESSION_KEY, JSON.stringify(session));
}

function isServerAddress(address: string): boolean {
  try {
    return /^https?:$/.test(new URL(decodeURI(address)).protocol);
  } catch {
    return false;
  }
}
