/*
 * Tests the shared `appStateManager` through its public methods, the event bus, real key presses
 * and the browser's storage. The tests of a user's record write it to local storage first, sign a
 * user in and then call `restoreAppState`, because nothing is saved for a user before that call.
 * The others cover the key stacks, the chat kept over a reload, the update of a deleted chat, the
 * single-organisation record and the decoding of relay servers.
 */
import { userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { describe, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { ChatModel } from '../../records/chats';
import { stageEachTest, watchReload } from '../../testing';
import { APP_EVENTS, channel, eventBus } from '../bus';
import { pageReload } from '../connectivity';
import { RegionalSettingsStore } from '../formats';
import { localizationManager } from '../i18n';
import { localStorageManager } from '../storage';
import { appStateManager as app } from '.';

stageEachTest({ language: 'en' });

describe('the key stacks', () => {
  test('hand a key to the view that asked last, once; an empty stack lets it pass', async () => {
    const heard: string[] = [];
    const prevented: boolean[] = [];
    channel('app-channel').on('all', (name: string) => heard.push(name));
    const watch = new AbortController();
    // The manager listens on `document`, and a key press bubbles to the window after that, so this
    // sees whether the manager has prevented the default.
    addEventListener('keydown', (event) => prevented.push(event.defaultPrevented), { signal: watch.signal });
    // Adding `a` again moves it to the top: the stack is b, gone, c, a, and without `gone` it is
    // b, c, a. Three Escapes reach a, c and b, and the fourth finds the stack empty.
    for (const id of ['a', 'b', 'gone', 'c', 'a']) app.addEscapedEvent(id);
    app.removeEscapedEvent('gone');
    app.addEnterSubmittedEvent('form');

    await userEvent.click(document.body);
    await userEvent.keyboard('{Escape}{Enter}{Escape}{Escape}{Escape}');
    watch.abort();

    expect(heard).toEqual(['escape.a', 'enter.form', 'escape.c', 'escape.b']);
    expect(prevented).toEqual([true, true, true, true, false]);
  });
});

describe("a user's record", () => {
  const KEY = 'ls_application_state_anna';
  const formats = { dateFormatID: 5, timeFormatID: 2, dateFormatChatDialogID: 3 };
  // Beside the two parts that are restored it holds older values for the language, the version,
  // telephony and a deleted chat, and none of these may come back.
  const saved = {
    infoPanel: { closed: true },
    localTimeAndDateFormat: formats,
    lang: { code: 'ru' },
    systemInfo: [{ name: 'ss', instanceList: [{ status: 'UP', version: '1.0.0' }] }],
    dialerInfo: { telephony: { name: 'telephony', enabled: 0 } },
    deletedChatID: '3-old',
  };
  const telephony = { name: 'telephony', enabled: 1 };
  const infoPanel = () => app.state.get('infoPanel');

  test('is not overwritten before it was read, and gives only the panel and the formats', () => {
    localStorageManager.setAsJson(KEY, saved);
    loginUserManager.setUser({ _id: 'anna' });
    app.setSystemInfo([{ name: 'ss', instanceList: [{ status: 'UP', version: '1.11.0' }] }]);
    // This raises `change:featuresInfo`, which asks for a save. It must come to nothing, or the
    // record of `anna` would be lost before `restoreAppState` reads it.
    app.setFeaturesInfo([telephony]);
    const restored = vi.fn();

    app.restoreAppState(restored);

    expect(restored).toHaveBeenCalledOnce();
    // Only `closed` is in the record. The other two come from the defaults, since a record is
    // merged and does not replace the model.
    expect(infoPanel().toJSON()).toEqual({ closed: true, darkTheme: false, skipConferenceRate: false });
    expect(app.getLocalTimeAndDateFormat().toJSON()).toEqual(formats);
    expect(RegionalSettingsStore.getState().dateFormat).toBe('YYYY-MM-DD');
    expect(app.getSpecifiedSystemInfo()?.[0]?.version).toBe('1.11.0');
    expect(app.getTelephony()).toEqual(telephony);
    expect(app.state.get('deletedChatID')).toBeUndefined();
  });

  test("never changes this run's language, nor does a language chosen for the next run", () => {
    localStorageManager.setAsJson(KEY, saved);
    loginUserManager.setUser({ _id: 'anna' });
    app.setLanguage(saved.lang as never);

    app.restoreAppState();

    expect([app.getLanguage().code, localizationManager.getLanguage()]).toEqual(['en', 'en']);
  });

  test('follows changes once it was read, and does not pass to the next user', () => {
    // A record that can't be parsed must count as none: the restore goes through, and later
    // changes are saved over it.
    localStorage.setItem(KEY, '{"broken');
    loginUserManager.setUser({ _id: 'anna' });
    app.restoreAppState();
    const panel = infoPanel();
    app.updateCurrentChat(new Backbone.Model({ roomID: '3-a' }));
    // The change that sets off the save. The chat set just before is in the state at that moment,
    // yet must not get into the record.
    panel.set({ closed: true });

    app.handleUserLogout();
    loginUserManager.setUser({ _id: 'ben' });
    // Asks for a save while `ben` is signed in but not restored, so no record may appear under his
    // name.
    app.setFeaturesInfo([telephony]);

    expect(localStorageManager.getRecord(KEY)).toMatchObject({ infoPanel: { closed: true } });
    expect(localStorageManager.getRecord(KEY)).not.toHaveProperty('chat');
    expect(localStorageManager.get('ls_application_state_ben')).toBeNull();
    // The same object as before the logout, with its default value back: a view that holds it need
    // not fetch it again.
    expect(infoPanel()).toBe(panel);
    expect(panel.get('closed')).toBe(false);
    expect([app.getCurrentChat(), app.getOAuthNerloOmbraInfo()]).toEqual([undefined, undefined]);
  });
});

test('the chat that was open last is the current one after a reload of the page by itself, for its reader and once', () => {
  const afterReload = (userId: string) => {
    // Gives each round a fresh state, as a real reload would, so a chat can only come from what
    // was kept.
    app.init(1);
    loginUserManager.setUser({ _id: userId });
    app.restoreAppState();
    return app.getCurrentChatID();
  };
  const open = (roomID: string) => app.updateCurrentChat(new Backbone.Model({ roomID }));
  loginUserManager.setUser({ _id: 'anna' });
  open('3-a');
  const reload = watchReload();
  const leave = reload.getMockImplementation();
  // Much may still have to be stored, and the user can open another chat meanwhile.
  reload.mockImplementation(() => {
    // Opened after the request but before the page is left. The result `3-b` shows that the chat
    // is kept at the last moment, not when the reload is asked for.
    open('3-b');
    leave?.();
  });
  pageReload.request();

  expect(reload).toHaveBeenCalledOnce();
  // `ben` finds nothing under his own key, `anna` gets her chat, and reading it has removed it, so
  // her second round gives undefined.
  expect(['ben', 'anna', 'anna'].map(afterReload)).toEqual([undefined, '3-b', undefined]);
});

test('an update of the chat being deleted is swallowed; every other reaches the bus once, also after a second init', () => {
  app.init(1);
  const passed: unknown[] = [];
  eventBus.on(APP_EVENTS.UPDATE_CHAT, ({ roomID }) => passed.push(roomID));
  const update = (roomID?: string) => channel('socket-channel').trigger(APP_EVENTS.UPDATE_CHAT, { roomID });
  eventBus.trigger(APP_EVENTS.APP_CURRENT_CHAT, new ChatModel({ roomID: '3-a' }));
  // No chat is marked as deleted yet, so an update without a `roomID` must not be taken for a
  // match of undefined with undefined.
  update(undefined);
  app.setCurrentDeletedChatID();

  // The first `3-a` is swallowed and lifts the mark, so the second one passes.
  for (const roomID of ['3-b', '3-a', '3-a']) update(roomID);

  expect(passed).toEqual([undefined, '3-b', '3-a']);
  expect(app.isCurrentChat()).toBe(false);
});

test('the single-organisation record outlives a logout, but not the server that lacks it', () => {
  app.setFeaturesInfo([{ name: 'singleorg', enabled: 1 }]);
  // Logout empties the state but not this storage entry, from which the getter then answers.
  app.handleUserLogout();
  expect(app.getSingleOrgInfo()?.enabled).toBe(1);

  app.setFeaturesInfo([]);
  expect(app.getSingleOrgInfo()).toBeUndefined();
});

// The rows stand for well-formed values, absent ones and text that is not base64. The last two
// both give null, and the address is kept in each case.
test.each([
  [{ stun: btoa('stun:a'), turn: btoa('turn:a user key') }, 'stun:a', ['turn:a', 'user', 'key']],
  [{}, null, null],
  [{ stun: '%%%', turn: '%%%' }, null, null],
])('decodes the relay servers of %j', (info, stunServer, turnServer) => {
  app.updateVeskoConfig({ url: 'https://calls.example', ...info });
  expect(app.getVeskoConfig()).toEqual({ veskoUrl: 'https://calls.example', stunServer, turnServer });
});
