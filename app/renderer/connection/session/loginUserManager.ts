import { APP_EVENTS, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { pageReload } from '../../core/connectivity';
import {
  CHAT_TYPES,
  LocalStorageKeyAscKey,
  LocalStorageKeyExpiresIn,
  LocalStorageKeyOrganizationData,
  LocalStorageKeyPassword,
  LocalStorageKeyRefreshToken,
  LocalStorageKeyToken,
  LocalStorageKeyUserData,
  LocalStorageLoginByLinkState,
  LocalStorageLoginState,
  LocalStorageMuteList,
  LocalStorageTokenIssuer,
  MUTE,
  USER_TYPES,
} from '../../core/consts';
import { getNewGUIDString } from '../../core/helpers';
import { getHostBridge, hostIpcHelpers } from '../../core/host';
import { attempt } from '../../core/logging';
import { isSignInFragment, navigate, pageAddress } from '../../core/navigation';
import { StorageMiddleware } from '../../core/page-encryption';
import { localStorageManager as storage } from '../../core/storage';
import { CurrentUserModel } from './CurrentUserModel';
import {
  type LoginState,
  type MuteEntry,
  type OrganizationRecord,
  type SignInAnswer,
  type UserRecord,
  withSoundTexts,
} from './records';
import { followSessionOfOtherWindow, type SessionState, sessionStore, sessionStoreName } from './sessionStore';
import { tokenIssuer } from './tokenIssuer';

/** The token is renewed a little before the server would refuse it. */
const USABLE_SHARE_OF_VALIDITY = 0.95;

type Maybe<Value> = Value | null | undefined;

/** What the user signed in with, and what a relogin may use again. */
export interface SignInProof {
  password?: string;
  ascKey?: string;
}

interface MuteChange {
  action?: string;
  roomID?: string;
  chatId: string;
  type?: string | number;
}

/** Who is signed in, and with what. A credential is handed out only while the page talks to the server that issued it. */
export class LoginUserManager {
  private user = new CurrentUserModel();
  private uuid = '';
  private endedSessions = 0;
  private readonly endListeners = new Set<() => void>();

  init(): void {
    this.stopListening();
    storage.init();
    this.user = new CurrentUserModel();
    this.uuid = getNewGUIDString();
    this.loadIssuer();
    void sessionStore.persist.rehydrate();
    this.session.hydrate();
    window.addEventListener('storage', this.followOtherWindow);
  }

  stopListening(): void {
    window.removeEventListener('storage', this.followOtherWindow);
  }

  get session(): SessionState {
    return sessionStore.getState();
  }

  isAuthorized(): boolean {
    return this.session.isAuthorized;
  }

  /** Fills the session from any kind of sign-in. What another kind left for a relogin goes. */
  acceptSignIn(answer: SignInAnswer, { password, ascKey }: SignInProof = {}): void {
    this.setUser(answer.user);
    this.setToken(answer.newToken);
    this.setRefreshToken(answer.refreshToken);
    this.setTokenExpirationDate(answer.tokenExpiresIn);
    if (answer.organization) this.setOrganization(answer.organization);
    storage.deleteSignInSecrets();
    if (ascKey) this.setAscKey(ascKey);
    else if (password && StorageMiddleware.isEncryptionAvailable) storage.set(LocalStorageKeyPassword, password);
  }

  clear(): void {
    this.setToken(null);
    this.user.clear();
    storage.del(LocalStorageLoginByLinkState);
    this.endSession();
  }

  /** For work that outlasts a wait: the answer turns false once this session has ended or the server has changed. */
  watchSession(): () => boolean {
    const { endedSessions } = this;
    const server = config.APIHost;
    return () => this.endedSessions === endedSessions && config.APIHost === server;
  }

  /** Calls the listener when the session is cleared or passes to another user. Answers the way to stop. */
  onSessionEnd(listener: () => void): () => void {
    this.endListeners.add(listener);
    return () => this.endListeners.delete(listener);
  }

  get server(): string {
    return this.getServer();
  }

  set server(address: string) {
    this.setServer(address);
  }

  getServer(): string {
    return getHostBridge()?.persistentStorage.getServer() ?? config.APIHost;
  }

  setServer(address: string): void {
    getHostBridge()?.persistentStorage.setServer(address);
  }

  get token(): string | null {
    return this.getToken();
  }

  set token(token: string | null) {
    this.setToken(token);
  }

  getToken(): string | null {
    return tokenIssuer.isCurrentServer() ? this.session.token : null;
  }

  /** The token for a request to this whole address: none unless it leads to the token's own server. */
  getTokenFor(address: string): string | null {
    return tokenIssuer.owns(address) ? this.getToken() : null;
  }

  setToken(token: Maybe<string>): void {
    // Without a token, nothing can be kept for its user any more.
    if (!token) pageReload.saveAll();
    this.session.setToken(token);
  }

  getRefreshToken(): string | null {
    return this.readCredential(LocalStorageKeyRefreshToken);
  }

  setRefreshToken(token: Maybe<string>): void {
    this.writeCredential(LocalStorageKeyRefreshToken, token);
  }

  getAscKey(): string | null {
    return this.readCredential(LocalStorageKeyAscKey);
  }

  setAscKey(key: Maybe<string>): void {
    this.writeCredential(LocalStorageKeyAscKey, key);
  }

  getPassword(): string | null {
    return this.readCredential(LocalStorageKeyPassword);
  }

  /** After a change of the password. Where none is remembered, none begins to be. */
  replacePassword(password: string): void {
    if (this.getPassword() && StorageMiddleware.isEncryptionAvailable) storage.set(LocalStorageKeyPassword, password);
  }

  /** Milliseconds since the epoch, as text. */
  getTokenExpirationDate(): string | null {
    return this.readCredential(LocalStorageKeyExpiresIn);
  }

  setTokenExpirationDate(validitySeconds: Maybe<number | string>): void {
    const usableMs = Math.round(Number(validitySeconds) * 1000 * USABLE_SHARE_OF_VALIDITY);
    this.writeCredential(LocalStorageKeyExpiresIn, usableMs ? String(Date.now() + usableMs) : null);
  }

  hasTokenExpired(): boolean {
    const expiry = this.getTokenExpirationDate();
    return expiry !== null && Date.now() >= Number(expiry);
  }

  getOrganization(): OrganizationRecord | null {
    return storage.getRecord<OrganizationRecord>(LocalStorageKeyOrganizationData) ?? null;
  }

  setOrganization(organization: Maybe<OrganizationRecord>): void {
    if (organization) storage.setAsJson(LocalStorageKeyOrganizationData, organization);
    else storage.del(LocalStorageKeyOrganizationData);
  }

  setUser(record: Maybe<UserRecord>): void {
    const previousId = this.getUserId();
    const earlierMuteList = this.getMuteList();
    this.user.clear({ silent: true }).set(withSoundTexts(record ?? {}));
    if (record) {
      this.storeUser();
      this.setMuteList(record.muted);
    } else {
      storage.del(LocalStorageKeyUserData);
    }
    if (previousId === null) return;
    if (previousId === this.getUserId()) this.announceMuting(earlierMuteList);
    else this.endSession();
  }

  /** Stored as well: every change of page calls `restore`, which would bring the old values back. */
  updateUser({ _id, ...fields }: UserRecord): void {
    if (this.getUserId() === null) return;
    this.user.set(withSoundTexts(fields));
    this.storeUser();
  }

  restore(): void {
    this.user.clear({ silent: true }).set(storage.getRecord<UserRecord>(LocalStorageKeyUserData) ?? {});
  }

  getUser(): CurrentUserModel {
    return this.user;
  }

  getUserJSON(): UserRecord {
    return this.user.toJSON();
  }

  getUserId(): string | null {
    return this.user.get('_id') ?? null;
  }

  getUserType(): number {
    return this.user.get('type') ?? USER_TYPES.DEFAULT;
  }

  getUserProvider(): string | undefined {
    return this.user.get('provider')?.providerType;
  }

  getUserInCallStatus(): number | null {
    return this.user.get('showCallStatus') ?? null;
  }

  getUUID(): string {
    return this.uuid;
  }

  getPersonalChatRoomID(): string {
    return `${CHAT_TYPES.PERSONAL}-${this.getUserId()}`;
  }

  getLoginState(): LoginState {
    const isNotFirstLogin = hostIpcHelpers.getValueFromStorage('APP_HAS_USER_EVER_LOGGED_IN');
    return { ...storage.getRecord<LoginState>(LocalStorageLoginState), isNotFirstLogin };
  }

  /** The page's own half of that state: the host need not be asked, for which every start would stand still. */
  isMediaCheckDue(): boolean {
    return Boolean(storage.getRecord<LoginState>(LocalStorageLoginState)?.isMediaCheckDue);
  }

  setLoginState(state: Maybe<LoginState>): void {
    if (state?.isNotFirstLogin) hostIpcHelpers.setValueToStorage('APP_HAS_USER_EVER_LOGGED_IN', true);
    storage.setAsJson(LocalStorageLoginState, state);
  }

  getMuteList(): MuteEntry[] {
    const list = storage.getFromJson(LocalStorageMuteList);
    return Array.isArray(list) ? list.filter(Boolean) : [];
  }

  setMuteList(list: Maybe<MuteEntry[]>): void {
    storage.setAsJson(LocalStorageMuteList, list);
  }

  toggleMuteChat({ action, roomID, chatId, type }: MuteChange): void {
    const list = this.getMuteList();
    const others = list.filter(({ id }) => id !== chatId);
    if (action === MUTE.UNMUTE) this.setMuteList(others);
    if (action === MUTE.MUTE && others.length === list.length) {
      this.setMuteList([...list, { id: chatId, chatType: String(type ?? roomID?.charAt(0) ?? ''), roomID }]);
    }
  }

  isChatMuted(chatId: string): boolean {
    return Boolean(this.user.get('doNotDisturb')) || this.getMuteList().some(({ id }) => id === chatId);
  }

  /** Another device may have muted chats, or unmuted them, while this one could not hear of it. */
  private announceMuting(earlier: MuteEntry[]): void {
    const present = this.getMuteList();
    const announce = (entries: MuteEntry[], others: MuteEntry[], muted: number) => {
      const otherIds = new Set(others.map(({ id }) => id));
      for (const { id: chatId, roomID: roomId } of entries) {
        if (!otherIds.has(chatId)) eventBus.trigger(APP_EVENTS.CHAT_MUTE_TOGGLED, { roomId, chatId, muted });
      }
    };
    announce(present, earlier, 1);
    announce(earlier, present, 0);
  }

  /** Where that is full, the session goes on with what this page knows. */
  private storeUser(): void {
    attempt('The user is not stored', () => storage.setAsJson(LocalStorageKeyUserData, this.user.omit('muted')));
  }

  private readCredential(key: string): string | null {
    return (tokenIssuer.isCurrentServer() && storage.get(key)) || null;
  }

  private writeCredential(key: string, value: Maybe<string>): void {
    if (!value) {
      storage.del(key);
      return;
    }
    if (!tokenIssuer.isCurrentServer()) this.setToken(null);
    tokenIssuer.becomeCurrentServer();
    storage.set(key, value);
  }

  private loadIssuer(): void {
    tokenIssuer.load(() => this.getServer());
  }

  private endSession(): void {
    this.endedSessions += 1;
    for (const listener of this.endListeners) listener();
  }

  private readonly followOtherWindow = ({ key, newValue }: StorageEvent): void => {
    if (key === sessionStoreName) followSessionOfOtherWindow(newValue);
    else if (key === LocalStorageTokenIssuer) this.loadIssuer();
    else if (key === LocalStorageKeyUserData && newValue) this.followUserOfOtherWindow(newValue);
    else if ((key === LocalStorageKeyUserData || key === LocalStorageKeyToken) && !newValue) {
      eventBus.trigger(APP_EVENTS.USER_LOGOUT);
    }
  };

  private followUserOfOtherWindow(storedUser: string): void {
    let userId: unknown;
    try {
      userId = JSON.parse(storedUser)._id;
    } catch {
      // With encrypted storage the event carries cipher text.
      return;
    }
    if (userId === this.getUserId()) this.restore();
    else if (isSignInFragment()) navigate('#chats');
    else pageAddress.reload();
  }
}

export const loginUserManager = new LoginUserManager();

declare module '../../core/injector' {
  interface PageServices {
    'login.user.manager': LoginUserManager;
  }
}
