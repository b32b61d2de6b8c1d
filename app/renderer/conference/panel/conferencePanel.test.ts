/*
 * Tests the info panel in two settings. The first group joins a group call on a test server and
 * reads the page, polling because the changes arrive over the socket in their own time. The second
 * puts the panel on the models of panelCall, drives it through clicks, the models and the event
 * channels, and replaces the socket's emit where a test looks at what is sent.
 */
import { page } from '@vitest/browser/context';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { callManager } from '../../call-engine';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { PATIENTLY } from '../../call-engine/testing/sights';
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import type { RoomUpdate } from '../../core/helpers';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { stageEachTest, visibleLines } from '../../testing';
import { button, menuItem, sees } from '../../testing/roomStage';
import { loadConferenceView } from '..';
import { panelCall } from '../testing/panelCall';
import { ConferenceInfoPanelView } from '.';
import { rosterRows } from './members/rosterRows';

/**
 * Takes a function and not a value, because expect.poll reads it again until the matcher passes or
 * the time in PATIENTLY is over.
 */
const eventually = <Value>(read: () => Value) => expect.poll(read, PATIENTLY);
/**
 * Group titles are li elements like the members, so both come out here in the order of the list.
 */
const lines = () => [...document.querySelectorAll<HTMLElement>('.people-list li')].map((row) => visibleLines(row)[0]);

describe('in a running call', () => {
  const stage = callStageEachTest({ loadConferenceView });
  const togglePanel = () => document.querySelector<HTMLElement>('.js-info-panel-switch')?.click();

  beforeEach(() => {
    const className = 'conference conference--full';
    stage.page.append(Object.assign(document.createElement('div'), { id: 'conference-full-mode', className }));
  });

  // The wait for isRendered matters: togglePanel does nothing, without an error, while the switch
  // is not in the page. The id is returned as a string for the server's knobs.
  async function openPanel(): Promise<string> {
    const conference = await stage.joinGroupCall(2);
    await eventually(() => callManager.conferenceView?.isRendered).toBe(true);
    togglePanel();
    return String(conference.id);
  }

  const ownMicro = () => document.querySelector(`#member-${stage.idOf('anna')} .group-member__micro`)?.ariaLabel;

  test('it lists everybody who belongs to the call, and follows who comes and goes', async () => {
    const confId = await openPanel();
    await eventually(() => lines().slice(0, 6)).toEqual([
      'Connected (employees)',
      '(Me) Anna Lindgren',
      'Ben Okafor',
      'Вера Соколова',
      "Didn't join",
      'Дмитрий Орлов',
    ]);
    // Both values are tried, so a label that never changes cannot pass. The change is made in the
    // local state, and the own row has to follow it.
    for (const microphone of [true, false]) {
      callManager.conferenceState.set({ microphone });
      await eventually(ownMicro).toBe(`The microphone is ${microphone ? 'on' : 'off'}`);
    }

    // Ben moves to those who did not join and Clara takes a place among the connected, so the
    // connected are again three and the next title stands fifth.
    await stage.server.knobs.leaveCall(confId, stage.idOf('benjamin'));
    await stage.server.knobs.joinCall(confId, stage.idOf('clara'));
    await eventually(() => lines().slice(0, 5)).toEqual([
      'Connected (employees)',
      '(Me) Anna Lindgren',
      'Вера Соколова',
      'Clara Mendes',
      "Didn't join",
    ]);
    // He is the last of many by now.
    document.querySelector('.people-list')?.scrollTo(0, 10_000);
    await eventually(lines).toContain('Ben Okafor');

    togglePanel();
    // The pattern ignores case and has no anchor, so it counts names with "unsubscribe" as well as
    // "subscribe". After the panel is closed they must come to 2 together.
    const pushes = async () => (await stage.server.record()).events.filter(({ name }) => /subscribe/i.test(name));
    await expect.poll(async () => (await pushes()).length, PATIENTLY).toBe(2);
  });

  test("the user's own marks tell what is sent, though the server has not heard of it yet", async () => {
    const confId = await openPanel();
    await eventually(ownMicro).toBe('The microphone is on');
    const { conference, conferenceState } = callManager;
    const [anna, veskoUserId] = [stage.idOf('anna'), conference?.get('myVeskoUserId')];
    // The prepared answer still says audio 1 for Anna while the local state has the microphone
    // off. After the fetch the roster must hold audio false: for the user's own record the local
    // state wins.
    const participants = { innerOnline: [{ _id: anna, veskoUserId, media: { audio: 1, video: 0 } }] };
    const body = { code: 1, data: { participants }, time: 1 };
    await stage.server.knobs.answerWith({ path: `/conference/${confId}/participants`, body });
    conferenceState.set({ microphone: false });
    await conference?.conferenceParticipants.fetch();
    expect(conference?.conferenceParticipants.getUser(anna)?.get('media')).toEqual({ audio: false, video: false });
    await eventually(ownMicro).toBe('The microphone is off');
  });

  test('who asked to be admitted while the socket was down is counted once it is back', async () => {
    await openPanel();
    // An answer that was on its way since before the change would undo it.
    await eventually(() => Boolean(callManager.conferenceState.get('chatModel'))).toBe(true);
    const { knobs, roomId, links } = stage.server;
    const link = { update: { url: links.plain, byApproveAccess: 1 } };
    // A link with byApproveAccess brings the tab for requests. Its text is empty at first, which
    // shows that the later "(1)" comes from Liam's request.
    await knobs.requestAs(stage.idOf('anna'), `PUT /room/${roomId}`, { link });
    const tab = () => document.querySelector('.conference-panel [data-tab-key="requests"]')?.textContent.trim();
    await eventually(tab).toBe('');
    // Liam asks between the cut and the return of the line, so no push can bring his request to
    // the panel; the count has to be caught up afterwards.
    await knobs.cutLine();
    await knobs.requestAs(stage.idOf('liam'), `POST /room/${roomId}/request`);
    await knobs.restoreLine();
    await eventually(tab).toBe('(1)');
  });

  test('a raised hand shows in the row, the count, the list and the tile, until all are lowered', async () => {
    const confId = await openPanel();
    const tab = () => document.querySelector<HTMLElement>('.conference-panel [data-tab-key="hand-rising"]');
    // Counts the hand in the row and the visible one on the tile together, so one raised hand
    // makes 2 and none makes 0.
    const marks = () => document.querySelectorAll('.group-member__hand, .js-participant-hand:not([hidden])').length;
    // Whether hands are announced is the chat's choice, and it comes in its own time.
    await eventually(() => Boolean(callManager.conferenceState.get('chatModel'))).toBe(true);
    await stage.server.knobs.setHand(confId, stage.idOf('benjamin'), true);
    // The notice and the marks have no fixed order, so both are awaited side by side.
    await Promise.all([
      sees('Ben Okafor raised their hand'),
      eventually(() => [tab()?.textContent.trim(), marks()]).toEqual(['(1)', 2]),
    ]);
    expect(tab()?.querySelector('svg')?.getBoundingClientRect().width).toBe(20);

    tab()?.click();
    await expect.element(page.getByRole('heading', { name: 'Raised hands (1)' })).toBeVisible();
    await expect.element(page.getByRole('button', { name: 'Ben Okafor' })).toBeVisible();
    await button('Actions').click();
    await menuItem('Lower all hands').click();
    await sees('No raised hands yet');
    await eventually(() => [tab()?.textContent.trim(), marks()]).toEqual(['', 0]);
  });
});

describe('without a server', () => {
  const stage = stageEachTest();
  // Sends nothing and records the calls, so a test can read what would have gone to the server.
  const emit = () => vi.spyOn(socketIOManager, 'emit').mockImplementation(() => {});

  beforeEach(() => runServerVersion('1.11.0'));

  // Returns the models of the call next to the panel, so that a test can change exactly those that
  // the panel draws from.
  function showPanel(callType?: string, attributes?: object) {
    const call = panelCall(24, callType, attributes);
    const panel = new ConferenceInfoPanelView(call);
    panel.$el.css({ width: 320, height: 1400 });
    stage.show(panel);
    return { ...call, panel };
  }

  test('who did not come is called again, and then not for 30 seconds', async () => {
    const sent = emit();
    const { roster } = showPanel('regular_call');
    const callBack = page.getByRole('listitem').filter({ hasText: 'Елена Морозова' }).getByRole('button');
    await callBack.click();
    // Matched in part, because the message also carries an operationId taken from the clock.
    expect(sent.mock.lastCall).toMatchObject(['conference_repeat_call', { conferenceId: 'call', userId: 'elena' }]);

    // The timers must be replaced before the event, since its handler starts the pause. Only
    // setTimeout is replaced; the clock and the animation frames go on as usual.
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    eventBus.trigger(APP_EVENTS.CONFERENCE_CALL_REPEATED, { userId: 'elena' });
    vi.advanceTimersByTime(29_999);
    // One millisecond before the 30,000 are over the flag still stands. The button is hidden then,
    // and a search by role does not find hidden elements.
    expect([roster.getUser('elena')?.get('isCallRepeated'), callBack.elements()]).toEqual([true, []]);
    vi.advanceTimersByTime(1);
    vi.useRealTimers();
    await expect.element(callBack).toBeVisible();
  });

  test('whose right goes rings nobody any more, and a menu that was open switches nobody off', async () => {
    const sent = emit();
    const { model, panel } = showPanel();
    panel.$el.css({ height: 2000 });
    await expect.element(button('Repeat the call').first()).toBeVisible();
    await button('Actions').click();
    await menuItem('Turn off all cameras').click();
    const order = ['conference_modify_all_participant_media', { conferenceId: 'call', media: { video: 0 } }];
    expect(sent.mock.lastCall).toEqual(order);
    // The menu is opened while the user may still moderate, and the status falls to 0 under it.
    // The item can still be clicked, so it is the check at the click that must hold the message
    // back.
    await button('Actions').click();
    // Forgets the order for the cameras, so the last line looks at nothing but what follows the
    // loss of the right.
    sent.mockClear();
    model.set({ userStatus: 0 });
    // Read at once and without polling: the buttons have to go within the set of the new status.
    expect(button('Repeat the call').elements()).toEqual([]);
    await menuItem('Turn off all microphones').click();
    expect(sent).not.toHaveBeenCalled();
  });

  test('the tabs follow the link that another administrator changes, and the search below them stays', async () => {
    const { chatModel } = showPanel();
    const search = page.getByRole('searchbox');
    await search.fill('elena');
    // The first link takes the tab away and the second brings it back. The text typed before must
    // outlive both changes.
    for (const link of [null, { url: 'renewed', byApproveAccess: 1 }]) {
      chatModel.handleModelChange({ roomID: '3-team', link });
      await expect.poll(() => page.getByRole('tab', { name: 'Requests' }).elements().length).toBe(link ? 1 : 0);
    }
    await expect.element(search).toHaveValue('elena');
  });

  test('the search takes its text literally, and leaves out the groups without a hit', () => {
    const { roster } = showPanel();
    const found = (text: string) => rosterRows(roster, text).map((row) => (typeof row === 'string' ? row : row.id));
    // The text is trimmed and put in lower case, so " GUEST" is looked for as "guest". A group's
    // title comes out as its name and a member as its id.
    expect(found(' GUEST')).toEqual(['link', 'guest']);
    expect(found('<b>')).toEqual(['link', 'guest']);
    expect(found('elena')).toEqual(['notConnected', 'elena']);
  });

  // The cases fit a roster that counts 26 people. 25 and 24 are below that, so those named are
  // removed; 26 is not, so Vera stays although the update names her.
  test.each<[string, RoomUpdate, string[]]>([
    ['one id', { usersCount: 25, deletedUsers: 'vera' }, ['vera']],
    ['a list', { usersCount: 24, deletedUsers: ['vera', 'clara'] }, ['vera', 'clara']],
    ['nobody, while nobody has gone', { usersCount: 26, deletedUsers: ['vera'] }, []],
  ])("the room's update removes %s", (_title, update, gone) => {
    const { roster } = showPanel();
    const before = roster.getAllParticipants().map(({ id }) => id);
    // An update for another room comes first. With a count of 0 and an empty list it would clear
    // the whole roster if the room's id were not compared.
    channel('socket-channel').trigger(APP_EVENTS.UPDATE_CHAT, { roomID: '3-other', usersCount: 0, users: [] });
    raise(channel('socket-channel'), APP_EVENTS.UPDATE_CHAT, { roomID: '3-team', ...update });
    expect(before.filter((id) => !roster.getUser(id as string))).toEqual(gone);
  });
});
