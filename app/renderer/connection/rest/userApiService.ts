/*
 * Turns calls about the user, sign-in, chats and system data into requests, and passes the
 * caller's callbacks on as they are. The class declares no fields: path, body and headers are what
 * it adds to the helpers of BaseApiService. The path matters beyond the address, since paths.ts
 * tells from it whether a token is needed and whether a refusal arrives with status 200. Ids enter
 * a path through safePath, so a slash inside one cannot add a step.
 */
import type { FeatureEntry, SystemInfoEntry, VeskoInfo } from '../../core/app-state';
import { config } from '../../core/config';
import { loginUserManager, type SignInAnswer, type UserRecord } from '../session';
import { BaseApiService, type DataCallback } from './BaseApiService';
import type { ErrorCallback } from './requests';
import { safePath } from './safePath';

/**
 * Each field may be absent, so a reader has to allow for an answer without a link.
 */
export interface LinkRecord {
  hasExpired?: boolean;
  link?: { url?: string; organizationId?: string | number; byApproveAccess?: number; useOneTimePassword?: number };
}

interface SignLinkBody {
  name: string;
  server?: string;
  email?: string | null;
  /** The one-time code. */
  password?: string;
}

/** Check it with `isSignInAnswer`: a refused sign-in may arrive as a success that holds only a code. */
type SignInCallback = DataCallback<Partial<SignInAnswer> & { code?: number }>;
type ProfileCallback = DataCallback<{ user: UserRecord }>;
/**
 * Null is accepted besides the moods of the user record, and is sent as it stands.
 */
type Mood = UserRecord['mood'] | null;

class UserApiService extends BaseApiService {
  signIn(
    body: { userid: string; password: string; organizationid?: string },
    success?: SignInCallback,
    error?: ErrorCallback,
  ) {
    return this.postRequest('/user/signin', body, success, error);
  }

  /**
   * This path counts as a sign-in in paths.ts: it goes without a token, and a refusal shows only
   * in the body's code. An empty or null email becomes undefined, so the server is not handed an
   * empty text as an address.
   */
  signLink(linkId: string, body: SignLinkBody, success?: SignInCallback, error?: ErrorCallback) {
    return this.postRequest(
      safePath`/signin/link/${linkId}`,
      { ...body, email: body.email || undefined },
      success,
      error,
    );
  }

  /**
   * Paths below "/otp" need no token, so this works before anybody has signed in.
   */
  generateCodeForSignLink(body: { target: string; linkUrl: string }, success?: DataCallback, error?: ErrorCallback) {
    return this.postRequest('/otp/generate/', body, success, error);
  }

  /**
   * Open without a token as well, so a link can be looked up before the sign-in that it leads to.
   */
  checkSignLinkInfo(linkId: string, success?: DataCallback<LinkRecord>, error?: ErrorCallback) {
    return this.getRequest(safePath`/link/${linkId}`, success, error);
  }

  /**
   * The path is compared as a whole in issuesTokens, so a change here must be made there too.
   * Unlike the other sign-ins it is not one that answersByCode covers.
   */
  nerloSignIn(key: string, success?: SignInCallback, error?: ErrorCallback) {
    return this.postRequest('/user/login/nerlo', { asc_key: key }, success, error);
  }

  /**
   * Needs a token, unlike checkSignLinkInfo: somebody must already be signed in to join.
   */
  addUserViaLink(linkId: string, success?: DataCallback<{ roomID: string }>, error?: ErrorCallback) {
    return this.postRequest(safePath`/room/join/${linkId}`, {}, success, error);
  }

  /**
   * The server gets a number for either type: true is sent as 1, false as 0, and a number as it
   * is.
   */
  doNotDisturb(state: number | boolean, success?: DataCallback<UserRecord>, error?: ErrorCallback) {
    return this.postRequest('/user/dnd', { state: Number(state) }, success, error);
  }

  /**
   * The password remembered for a relogin stays as it was; LoginUserManager.replacePassword
   * changes that one, and is not called here.
   */
  changePassword(currentPassword: string, newPassword: string, success?: DataCallback, error?: ErrorCallback) {
    return this.postRequest('/user/updatepassword', { currentPassword, newPassword }, success, error);
  }

  /**
   * The four methods that post to this path differ in the fields they send. This one sends both
   * description and mood, so a caller who means to change one should use the method for that
   * field.
   */
  updateProfile(description: string, mood: Mood, success?: ProfileCallback, error?: ErrorCallback) {
    return this.postRequest('/user/profile', { description, mood }, success, error);
  }

  updateUserMood(mood: Mood, success?: ProfileCallback, error?: ErrorCallback) {
    return this.postRequest('/user/profile', { mood }, success, error);
  }

  updateUserDesc(description: string, success?: ProfileCallback, error?: ErrorCallback) {
    return this.postRequest('/user/profile', { description }, success, error);
  }

  updateUserInCallStatus(showCallStatus: number, success?: ProfileCallback, error?: ErrorCallback) {
    return this.postRequest('/user/profile', { showCallStatus }, success, error);
  }

  /** Null removes the picture. */
  updateAvatar(
    file: Blob | null,
    success?: ProfileCallback,
    error?: ErrorCallback,
    onProgress?: (fractionSent: number) => void,
  ) {
    const form = new FormData();
    // A form field holds a file or text, so the removal travels as the word "null" in place of a
    // file.
    form.append('file', file ?? 'null');
    return this.postFormDataRequest('/user/avatar', form, success, error, onProgress);
  }

  createConference(firstId: string, secondId: string, success?: DataCallback, error?: ErrorCallback) {
    return this.postRequest(safePath`/user/createConference/${firstId}/${secondId}`, {}, success, error);
  }

  search(keyword: string, kind: string, success?: DataCallback, error?: ErrorCallback) {
    // The two values need different treatment: kind is a step of the path and goes through
    // safePath, the keyword belongs to the query. A search for "a&b" ends in "?keyword=a%26b",
    // where a bare "&" would begin another parameter.
    return this.getRequest(`${safePath`/user/search/${kind}`}?keyword=${encodeURIComponent(keyword)}`, success, error);
  }

  veskoInfo(success?: DataCallback<VeskoInfo>, error?: ErrorCallback) {
    return this.getRequest('/vesko/info', success, error);
  }

  missedInfo(success?: DataCallback, error?: ErrorCallback) {
    return this.getRequest('/user/missed', success, error);
  }

  /** 1 when the window becomes active, 0 when it is left. */
  status(status: number, success?: DataCallback, error?: ErrorCallback) {
    // The UUID is made by LoginUserManager.init and is an empty text before that, so init has to
    // come first.
    return this.postRequestOptionsHeaders(
      '/user/status',
      { UUID: loginUserManager.getUUID() },
      { status },
      success,
      error,
    );
  }

  deleteChat(id: string, success?: DataCallback, error?: ErrorCallback) {
    return this.deleteRequest(safePath`/user/${id}`, success, error);
  }

  deletePersonalChat(roomId: string, success?: DataCallback, error?: ErrorCallback) {
    return this.deleteRequest(safePath`/history/${roomId}`, success, error);
  }

  /**
   * Tells the server only. The list that isChatMuted reads is changed by
   * LoginUserManager.toggleMuteChat.
   */
  toggleMute(action: 'mute' | 'unmute', roomId: string, success?: DataCallback, error?: ErrorCallback) {
    return this.postRequest(safePath`/history/${roomId}/notification`, { action }, success, error);
  }

  featuresInfo(success?: DataCallback<FeatureEntry[]>, error?: ErrorCallback) {
    // This service replaces the usual root, and needsToken answers false for it whatever the path,
    // so features can be read before a sign-in.
    return this.getRequest('/feature', success, error, config.APISystemServiceEndpoint);
  }

  systemInfo(success?: DataCallback<SystemInfoEntry[]>, error?: ErrorCallback) {
    return this.getRequest('/info', success, error, config.APISystemServiceEndpoint);
  }

  /** The request carries the session's token like every other; the argument is not sent. */
  getUserInfo(_token: string | null | undefined, success?: DataCallback<UserRecord>, error?: ErrorCallback) {
    return this.getRequest('/user/info', success, error);
  }
}

export const userApiService = new UserApiService();
