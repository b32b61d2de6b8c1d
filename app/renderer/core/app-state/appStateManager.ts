/*
 * Runs the state that the whole interface shares: the keys views wait for, the current chat, the
 * language, the date formats and what `ServerFacts` adds. `init` builds a fresh state and connects
 * it to the bus and the keyboard; `restoreAppState` then reads the signed-in user's record, and
 * only from there on do changes flow back into storage. `handleUserLogout` stops the saving and
 * empties the state. The current chat takes a path of its own through session storage, to survive
 * a reload.
 */
import type Backbone from 'backbone';
import $ from 'jquery';
import { LANGUAGES, type Language } from '../../../shared/records';
import { APP_EVENTS, channel, createEvents, eventBus, MVC_GLOBAL_EVENT } from '../bus';
import { APP_TYPE, KEY_CODES, LocalStorageAppState } from '../consts';
import { REGIONAL_RECORD_KEY, type RegionalRecord, RegionalSettingsStore } from '../formats';
import { localizationManager } from '../i18n';
import { injector } from '../injector';
import { localStorageManager } from '../storage';
import { AppStateModel } from './AppStateModel';
import { KeyStack } from './KeyStack';
import type { CorporateSignInResult, MessageToGo } from './records';
import { ServerFacts } from './ServerFacts';
import { storeDefaultVeskoConfig } from './veskoConfig';

/**
 * Only these events cause a save. Other attributes, such as `systemInfo`, are written along with
 * the next one.
 */
const SAVED_CHANGES = 'change:infoPanel change:lang change:localTimeAndDateFormat change:featuresInfo';
/**
 * The namespace lets `off` remove this handler alone and leave other `keydown` handlers on the
 * document.
 */
const KEY_EVENT = 'keydown.app-main';
const SILENT = { silent: true };

interface KeyPress {
  keyCode?: number;
  which?: number;
  preventDefault(): void;
}

function sessionUserId(): string | null | undefined {
  return injector.get('login.user.manager').getUserId();
}

/** What the whole interface shares and no server record holds. A part of it is kept per user. */
export class AppStateManager extends ServerFacts {
  private readonly listener = createEvents();
  private escapedViews = new KeyStack('escape');
  private enterSubmittedViews = new KeyStack('enter');
  private appType: number = APP_TYPE.DEFAULT;
  /** Saving before the user's record has been read would overwrite it with defaults. */
  private restoredUserId?: string;
  /**
   * Set when a reload has brought a chat back, and cleared by `resetCurrentChat`.
   */
  private keptChatID?: string;

  /**
   * Can be called again: the old listeners go first, so no event is handled twice, and both key
   * stacks start empty.
   */
  init(appType: number): void {
    this.removeEventListeners();
    this.escapedViews = new KeyStack('escape');
    this.enterSubmittedViews = new KeyStack('enter');
    this.state = new AppStateModel();
    this.restoredUserId = undefined;
    this.setAppType(appType);

    const appChannel = channel('app-channel');
    // The replies read `this.state` when asked, but the listeners below are bound to the model
    // itself, so they must be added after it has been replaced.
    appChannel.reply(APP_EVENTS.APP_STATE_REQUEST, () => this.state);
    appChannel.reply(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, () => this.state.get('infoPanel'));
    appChannel.reply(APP_EVENTS.APP_TYPE_GET, () => this.getAppType());
    this.listener
      .listenTo(this.state, SAVED_CHANGES, () => this.updateAppState())
      .listenTo(eventBus, APP_EVENTS.APP_CURRENT_CHAT, (chat) => this.updateCurrentChat(chat))
      .listenTo(appChannel, APP_EVENTS.APP_DATEFORMAT_SET, (format) => this.setDateFormat(format))
      .listenTo(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, (update) => this.checkCurrentDeletedChat(update));
    $(document).on(KEY_EVENT, (event) => this.handleKeyPressed(event));
    storeDefaultVeskoConfig();
  }

  removeEventListeners(): void {
    this.stopListening();
  }

  stopListening(): void {
    const appChannel = channel('app-channel');
    appChannel.stopReplying(APP_EVENTS.APP_STATE_REQUEST);
    appChannel.stopReplying(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
    appChannel.stopReplying(APP_EVENTS.APP_TYPE_GET);
    this.listener.stopListening();
    $(document).off(KEY_EVENT);
  }

  handleKeyPressed(event: KeyPress): void {
    const key = event.keyCode || event.which;
    if (key === KEY_CODES.ESCAPE) this.escapedViews.press(event);
    if (key === KEY_CODES.ENTER) this.enterSubmittedViews.press(event);
  }

  addEscapedEvent(viewId: string): void {
    this.escapedViews.add(viewId);
  }

  removeEscapedEvent(viewId: string): void {
    this.escapedViews.remove(viewId);
  }

  addEnterSubmittedEvent(viewId: string): void {
    this.enterSubmittedViews.add(viewId);
  }

  removeEnterSubmittedEvent(viewId: string): void {
    this.enterSubmittedViews.remove(viewId);
  }

  /** Without a user nothing is restored and `callback` is not called. */
  restoreAppState(callback?: () => void): void {
    const userId = sessionUserId();
    if (!userId) return;

    // The record also holds the language and the server facts of an earlier run. This run's own are the true ones.
    const { infoPanel, localTimeAndDateFormat } = localStorageManager.getRecord(userKey(userId)) ?? {};
    const lang = languageOfThisRun();
    // Silent, so listeners hear nothing of the restore. A part the record lacks is undefined here,
    // which leaves the nested model at its present values.
    this.state.set({ infoPanel, localTimeAndDateFormat, lang }, SILENT);
    // Opens the way for `updateAppState`. Set any earlier, a change could overwrite the record
    // before it was read.
    this.restoredUserId = userId;
    this.restoreKeptChat(userId);

    this.shareDateFormat();
    localizationManager.setLocale(lang);
    localizationManager.fetchDictionary(lang, callback);
  }

  /**
   * Both ids must agree: if `anna` was restored and `ben` is signed in now, her state is not
   * written under his key.
   */
  updateAppState(): void {
    const userId = this.restoredUserId;
    if (userId && userId === sessionUserId()) localStorageManager.setAsJson(userKey(userId), this.state.toJSON());
  }

  handleUserLogout(): void {
    this.restoredUserId = undefined;
    // Silent, so no listener reacts to the emptied state. The nested models stay the same objects
    // and go back to their defaults.
    this.state.clear(SILENT);
  }

  getLanguage(): Language {
    // The fallback serves before a restore and after a logout, when the state holds no language.
    return this.state.get('lang') ?? languageOfThisRun();
  }

  setLanguage(lang: Partial<Language> | undefined): void {
    // Is saved through `change:lang`, but leaves `localizationManager` alone, so the texts of this
    // run don't change.
    if (lang?.code) this.state.set({ lang });
  }

  setDateFormat(format: Partial<RegionalRecord>): void {
    this.state.set('localTimeAndDateFormat', format);
    // The given format may be partial. `shareDateFormat` returns the merged record, so a complete
    // one is stored, under a key that names no user.
    localStorageManager.setAsJson(REGIONAL_RECORD_KEY, this.shareDateFormat());
    this.updateAppState();
  }

  getLocalTimeAndDateFormat(): Backbone.Model<RegionalRecord> {
    return this.state.get('localTimeAndDateFormat');
  }

  setAppType(appType: number): void {
    this.appType = appType;
  }

  getAppType(): number {
    return this.appType;
  }

  getCurrentContainer(): unknown {
    return this.state.get('currentContainer');
  }

  /**
   * Silent unless the caller passes other options, so a listener hears nothing of a new container
   * by default.
   */
  setCurrentContainer(container: unknown, options: Backbone.Silenceable = SILENT): void {
    this.state.set('currentContainer', container, options);
  }

  updateCurrentChat(chat: Backbone.Model | undefined): void {
    // Undefined does not close the current chat; that takes `resetCurrentChat`. Both attributes go
    // in with one call, so a listener never sees the new chat with the old id.
    if (chat) this.state.set({ chat, chatID: chat.get('roomID') });
  }

  updateCurrentChatID(chatID: string): void {
    // Drops the old chat's model first, or it would stand beside an id that isn't its own.
    this.resetCurrentChat();
    this.state.set({ chatID });
  }

  getCurrentChatID(): string | undefined {
    return this.state.get('chatID');
  }

  getCurrentChat(): Backbone.Model | undefined {
    return this.state.get('chat');
  }

  isCurrentChat(): boolean {
    return Boolean(this.getCurrentChatID() || this.getCurrentChat());
  }

  resetCurrentChat(): void {
    this.keptChatID = undefined;
    // `unset` removes both attributes instead of leaving them there as undefined.
    this.state.set({ chat: undefined, chatID: undefined }, { unset: true });
  }

  /** For a reload that the user has not asked for: what they were reading is open again after it, at the same place. */
  keepCurrentChat(): void {
    const [userId, chatID] = [sessionUserId(), this.getCurrentChatID()];
    if (!userId || !chatID) return;
    // Goes out before the position is read, so a view that stores its scroll position in answer is
    // still in time.
    eventBus.trigger(MVC_GLOBAL_EVENT.BEFORE_RELOAD);
    const { _id = '', top = 0 } = (this.getChatScrollPosition(chatID) ?? {}) as { _id?: string; top?: number };
    // Session storage outlasts a reload. The parts are joined by spaces, as in `3-a m7 120`.
    // Without a known position it is `3-a  0`, whose middle part is empty when split.
    sessionStorage.setItem(keptChatKey(userId), `${chatID} ${_id} ${top}`);
  }

  /** Nobody has asked for the current chat: a reload brings it back, if there still is one. */
  isKeptChat(): boolean {
    // Stays true when the model of the same chat arrives through `updateCurrentChat`, and turns
    // false once another id is current.
    return Boolean(this.keptChatID) && this.keptChatID === this.getCurrentChatID();
  }

  setCurrentDeletedChatID(): void {
    this.state.set('deletedChatID', this.getCurrentChatID());
  }

  resetCurrentDeletedChat(): void {
    this.state.unset('deletedChatID');
  }

  /** Passes every chat update on to the bus, but the one that would bring back the chat just deleted. */
  checkCurrentDeletedChat(update: { roomID?: string }): void {
    const deletedChatID = this.state.get('deletedChatID');
    // The first check matters: with no chat marked, an update without a `roomID` would equal
    // undefined and be swallowed.
    if (deletedChatID && update?.roomID === deletedChatID) {
      // The mark serves once, so a later update of the same chat gets through.
      this.resetCurrentDeletedChat();
      // The update may be long in coming, and another chat open by then.
      if (this.getCurrentChatID() === deletedChatID) this.resetCurrentChat();
    } else {
      eventBus.trigger(APP_EVENTS.UPDATE_CHAT, update);
    }
  }

  /**
   * Null and undefined are ignored here; `clearMessageToGo` is the way to remove the message.
   */
  setMessageToGo(messageToGoId: MessageToGo | null | undefined): void {
    if (messageToGoId) this.state.set({ messageToGoId });
  }

  getMessageToGo(): MessageToGo | null | undefined {
    return this.state.get('messageToGoId');
  }

  clearMessageToGo(): void {
    this.state.set('messageToGoId', null);
  }

  /**
   * Positions lie in a map beside the attributes, so storing one raises no change event and never
   * reaches the saved record.
   */
  setChatScrollPosition(roomId: string, position: unknown): void {
    this.state.chatsScrollPositions.set(roomId, position);
  }

  getChatScrollPosition(roomId: string): unknown {
    return this.state.chatsScrollPositions.get(roomId);
  }

  setOAuthNerloOmbraInfo(isSuccess: boolean | null): void {
    this.state.set('oAuthNerloOmbra', { isSuccess });
  }

  getOAuthNerloOmbraInfo(): CorporateSignInResult | undefined {
    return this.state.get('oAuthNerloOmbra');
  }

  setBlockAuthInterval(seconds: number): void {
    this.state.set('blockAuthInterval', seconds);
  }

  getBlockAuthInterval(): number | undefined {
    return this.state.get('blockAuthInterval');
  }

  private restoreKeptChat(userId: string): void {
    const [chatID, _id, top] = sessionStorage.getItem(keptChatKey(userId))?.split(' ') ?? [];
    // Removed even if it isn't used below, so an old chat can't come back at a later reload.
    sessionStorage.removeItem(keptChatKey(userId));
    // A chat that is already open wins over the kept one.
    if (!chatID || this.isCurrentChat()) return;
    this.updateCurrentChatID(chatID);
    if (_id) this.setChatScrollPosition(chatID, { _id, top: Number(top) });
    // Has to follow `updateCurrentChatID`, which clears this field through `resetCurrentChat`.
    this.keptChatID = chatID;
  }

  /** Components format through a store of their own, which must follow the state. */
  private shareDateFormat(): RegionalRecord {
    const format: RegionalRecord = this.getLocalTimeAndDateFormat().toJSON();
    RegionalSettingsStore.getState().setRegionalSettings(format);
    return format;
  }
}

/**
 * One record for each user, such as `ls_application_state_anna`.
 */
function userKey(userId: string): string {
  return `${LocalStorageAppState}_${userId}`;
}

function keptChatKey(userId: string): string {
  return `open_chat_${userId}`;
}

function languageOfThisRun(): Language {
  const code = localizationManager.getLanguage();
  // A code that isn't in the list falls back to the first language, so there is always a full
  // record.
  return LANGUAGES.find((language) => language.code === code) ?? LANGUAGES[0];
}

/**
 * The one instance that is shared. Loading the module connects nothing: replies, listeners and
 * keys wait for `init`.
 */
export const appStateManager = new AppStateManager();

declare module '../injector' {
  interface PageServices {
    'app.state.manager': AppStateManager;
  }
}
