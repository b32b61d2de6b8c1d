/*
 * Checks the texts, links and window requests that the session helpers build, by comparing them
 * with complete expected strings. Page state comes first in each case: a signed-in user, settings
 * in the app state, or a location hash. The helper then reads that state by itself, so few
 * arguments are passed. What is set up here outlives a single test, which is why the user, the
 * hash and the mocks are put back after each one. The sign-in cases also depend on the staged
 * host, which answers the window request in place of the desktop.
 */
import Backbone from 'backbone';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { stageEachTest } from '../../testing';
import { appStateManager } from '../app-state';
import { config } from '../config';
import { injector } from '../injector';
import { pendingCorporateSignIn } from '../navigation';
import {
  checkAvailabilityOmbraModules,
  createMailForm,
  getInvitationByLinkText,
  getUrlParameter,
  signinByNerloOmbra,
} from '.';

const SERVER = 'http://127.0.0.1:9';
const stage = stageEachTest({ language: 'en', server: SERVER });

/**
 * The company name and the login hold characters with a meaning in an address, so a helper that
 * forgets to encode them cuts the mail body short.
 */
function signIn() {
  injector.get('login.user.manager').setUser({ _id: '1', name: 'Anna', userid: 'anna#1', companyName: 'R&D=100%' });
}

// The user and the hash are shared by the page: a leftover user would break the case that reads
// the mail before sign-in.
afterEach(() => {
  injector.get('login.user.manager').clear();
  location.hash = '';
  vi.restoreAllMocks();
});

describe('an invitation', () => {
  const invite = (chat: object) => getInvitationByLinkText(new Backbone.Model(chat));
  const header = (place: string) => `Invitation:\n\nAnna invites you to ${place} in Nerlo-Cordo.\n\nSubject: Team\n\n`;
  // The digits 74951234567 from the settings are expected in groups, and the extension number
  // between asterisks.
  const dial = 'Call the application number +7 (495) 123-45-67 and dial the extension number *42*';

  beforeEach(() => {
    signIn();
    appStateManager.updateVeskoConfig({ applicationPhoneNumber: '74951234567' });
  });

  // A duration of 0 stands for a link without an end, not for one that has already ended.
  test('to a channel with an endless link', () => {
    expect(invite({ chatType: 3, readOnly: 1, room: { name: 'Team', link: { url: 'abc', duration: 0 } } })).toBe(
      `${header('a channel')}Access to the link is not limited\n\nJoin the channel:\n${SERVER}/#join/abc`,
    );
  });

  // The duration counts minutes: 7:35 plus 90 gives 9:05. Month 1 is February, and the date is
  // built from local parts because the text shows local time. Without a chat type the chat is
  // taken for a group.
  test('to a room with a link that ends and an extension number', () => {
    const link = { url: 'abc', duration: 90, createdAt: new Date(2025, 1, 3, 7, 35).getTime() };
    expect(invite({ name: 'Team', link, extensionNumber: 42 })).toBe(
      `${header('a group chat')}Access to the link will be granted until 03.02.2025 9:05\n\nJoin the group:\n${SERVER}/#join/abc\n\n${dial}`,
    );
  });

  // Here the inviting name is that of the chat partner, not of the signed-in user. With no number
  // to dial there is nothing to tell, so the whole text is empty.
  test('to a person needs an extension number', () => {
    expect(invite({ chatType: 1, userDetail: { name: 'Ben', extensionNumber: '42' } })).toBe(
      `Invitation:\n\nBen invites you to Nerlo-Cordo.\n\n${dial}`,
    );
    expect(invite({ chatType: 1, userDetail: { name: 'Ben' } })).toBe('');
  });

  // A group keeps its header, while a personal invitation, which consists of little but the
  // number, becomes empty.
  test('names no extension number where telephony is off', () => {
    vi.spyOn(appStateManager, 'isTelephonyOff').mockReturnValue(true);
    expect(invite({ name: 'Team', extensionNumber: 42 })).toBe(header('a group chat'));
    expect(invite({ chatType: 1, userDetail: { name: 'Ben', extensionNumber: '42' } })).toBe('');
  });
});

describe('the support mail', () => {
  // Parsing the link decodes it as a mail program would: a bare "&" would end the body and a bare
  // "#" would start the fragment.
  const readBody = () => new URL(createMailForm()).searchParams.get('body');

  test('arrives whole although values hold "&", "#" and "%"', () => {
    signIn();
    const mail = new URL(createMailForm());
    expect([mail.pathname, mail.searchParams.get('subject')]).toEqual([
      config.TechSupportMail,
      'Contacting Nerlo-Cordo support',
    ]);
    expect(readBody()).toContain(`\n\n\nServer: ${SERVER}\nOrganization: R&D=100%\nLogin: anna#1\nApp version: `);
    // Device and RAM size may be empty, since a browser need not reveal them; the browser and the
    // system need at least one word character.
    expect(readBody()).toMatch(/\nBrowser: \w+\n\nDevice: .*\nOperating system: \w+.*\nRAM size: [\d.]*$/);
  });

  // An empty line stays where the organization would stand, so the lines below keep their
  // distance.
  test('names no organization before sign-in or on a server with only one', () => {
    expect(readBody()).toContain(`${SERVER}\n\nLogin: \n`);
    signIn();
    appStateManager.setSingleOrgInfo({ name: 'singleorg', enabled: true });
    expect(readBody()).toContain(`${SERVER}\n\nLogin: anna#1\n`);
  });
});

describe('the corporate sign-in', () => {
  const CREATE_WINDOW = 'windowManagement.createExternalWindow';

  // From "#login" the bare link is enough. A join route travels along whole, with the query of the
  // page before the hash, so that the invitation can be opened after the sign-in.
  test.each([
    ['#login', 'nerlo-cordo://redirect'],
    ['#join/abc?x=1&y=2', `nerlo-cordo://redirect${location.search}#join/abc?x=1&y=2`],
  ])('from %s names its way back, and its result is awaited', async (hash, returnLink) => {
    const createWindow = vi.fn();
    stage.host.answerRpc(CREATE_WINDOW, createWindow);
    location.hash = hash;
    signinByNerloOmbra();

    const url = `${SERVER}/uaa/oauth2/authorization/nerloombra?redirect_uri=${encodeURIComponent(returnLink)}`;
    // The helper returns before the request for the window is sent, so the call has to be polled
    // for.
    await expect.poll(() => createWindow.mock.calls[0]?.[0]).toEqual({ token: 'sign-in-by-nerlo', options: { url } });
    // Finishing answers whether a sign-in was awaited, and also ends the wait.
    expect(pendingCorporateSignIn.finish()).toBe(true);
  });

  test('awaits no result when its window could not be opened', async () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    stage.host.answerRpc(CREATE_WINDOW, () => Promise.reject(new Error('No window')));
    signinByNerloOmbra();
    // The failure is logged after the wait has been ended, so once the log is there the next line
    // can check the final state.
    await expect.poll(() => error.mock.calls.length).toBeGreaterThan(0);
    expect(pendingCorporateSignIn.finish()).toBe(false);
  });
});

// Before the list arrives the answer is undefined, which differs from false. Afterwards a module
// without access and one that is not listed both give false.
test('a module of the suite is available when it is listed with access', () => {
  expect(checkAvailabilityOmbraModules('Ombra')).toBeUndefined();
  const entry = { Title: null, Url: SERVER, Icon: null, ShowItem: true };
  const ModuleUrls = [
    { ...entry, Name: 'Ombra', HasAccess: true },
    { ...entry, Name: 'Pintel', HasAccess: false },
  ];
  appStateManager.setNerloModules({ ModuleSettings: { ModuleUrls } });
  expect(['Ombra', 'Pintel', 'Cordo'].map(checkAvailabilityOmbraModules)).toEqual([true, false, false]);
});

// "%E0%A4%A" is an incomplete sequence that decodeURIComponent throws on, yet it must not spoil
// its neighbour. "key[0]" is the tail of a name that is present, and "constructor" is inherited by
// plain objects: neither may count as found.
test('a parameter is found behind the route, also beside a broken one', () => {
  location.hash = '#login?broken=%E0%A4%A&ask_key[0]=a+b%26c';
  expect(['ask_key[0]', 'key[0]', 'constructor'].map(getUrlParameter)).toEqual(['a b&c', '', '']);
});
