/*
 * Drives the group modal in a browser page against the stage's server, and judges it by what the
 * page shows and by what the server has recorded. The tests open a new group, an edit or a private
 * call, walk through the steps by the names on the buttons, and often read the room back from the
 * server afterwards. Refused, held and lost answers are set on the server's knobs before the press
 * that they are meant for. Listeners for a new room are likewise put on before it is made, because
 * an event that has passed is not repeated.
 */
import { page, userEvent } from '@vitest/browser/context';
import $ from 'jquery';
import { describe, expect, test, vi } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { EDIT_GROUP_STEPS, NEW_GROUP_STEPS } from '../../core/consts';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { router } from '../../core/navigation';
import { closeAlert, pressWhereTheyStood, recordCalls, watchListeners, watchReload } from '../../testing';
import { pictureFile } from '../../testing/sendingStage';
import { button, field, isClosed, modalStageEachTest, press, sees, toggle } from '../testing/modalStage';
import { editableRoomOf } from './modalOptions';

const { stage, asAnna, open, edit, loadChat, readRoom, writes } = modalStageEachTest();
const SAVING_ERROR = 'Saving error. Try again later';
const create = (initialStep = 0) => open({ isCreate: true, initialStep });
const roomPath = () => `/room/${stage.server.roomId}`;
/**
 * Holds for one request: the tests press a second time and get through.
 */
const refuse = (method: string, path: string) => stage.server.knobs.answerWith({ method, path, status: 500 });
/**
 * The whole row of a person, found by its checkbox, so that the role buttons in the same row can
 * be reached from it.
 */
const candidate = (name: string) => page.getByRole('listitem').filter({ has: page.getByRole('checkbox', { name }) });
const firstCandidate = () => page.getByRole('checkbox').first();

/**
 * Call it before the room is made: it listens at once, and the function that it returns does the
 * waiting. That function wants exactly one event and then reads the room afresh from the server,
 * so the tests compare what was stored and not what the page believes.
 */
function hearNewRooms() {
  const heard = vi.fn();
  eventBus.on(APP_EVENTS.NEW_LOCAL_ROOM, heard);
  return async () => {
    await expect.poll(() => heard.mock.calls.length).toBe(1);
    return readRoom(heard.mock.lastCall?.[0]._id);
  };
}

type Account = (typeof stage.server.accounts)[0];
const fourPeople = () => stage.server.accounts.slice(0, 4) as [Account, Account, Account, Account];

/** The page hears of the new room just after its answer was lost, whichever comes first by itself. */
function delayNews(): void {
  const isLost = new Promise((resolve) => $(document).one('ajaxError', resolve));
  // Taken before the spy replaces it; `raise` would otherwise end up in the mock again.
  const { trigger } = eventBus;
  vi.spyOn(eventBus, 'trigger').mockImplementation((...event) => {
    const raise = () => trigger.apply(eventBus, event);
    if (event[0] !== APP_EVENTS.NEW_ROOM) return raise();
    // The timeout puts the news into a later task, after the handlers of the failed request have
    // run.
    void isLost.then(() => setTimeout(raise));
    return eventBus;
  });
}

/** The server makes the room, and the page hears nothing of that. */
async function loseRoom(userId: string, action = 'Create'): Promise<void> {
  const { knobs } = stage.server;
  // First the answer is lost, then the two events that would tell this user of the room are
  // withheld. The page is left with an error and an open form, while the room stands on the
  // server.
  await knobs.loseAnswer({ method: 'POST', path: '/room/' });
  for (const event of ['new_room', 'added_to_chat']) await knobs.withholdNext(event, userId);
  await press(action);
  await sees(SAVING_ERROR);
  await press('Close');
}

async function roomsMade(): Promise<number> {
  const { requests } = await stage.server.record();
  // Requests whose answer was lost count too, since the server keeps the record. Adding people
  // posts to `/room/` followed by an id, which does not end in `/room/`, so it is not counted.
  return requests.filter(({ method, path }) => method === 'POST' && path.endsWith('/room/')).length;
}

function chooseFile(file: File): void {
  // A file input takes its files from a script only as a `FileList`, which `DataTransfer` can
  // supply. Setting it raises no `change`, so the event is sent by hand, and it bubbles to reach
  // handlers further up.
  const transfer = new DataTransfer();
  transfer.items.add(file);
  const chooser = document.querySelector('.js-avatar-file') as HTMLInputElement;
  chooser.files = transfer.files;
  chooser.dispatchEvent(new Event('change', { bubbles: true }));
}

async function crop(key: '{Enter}' | '{Escape}'): Promise<void> {
  chooseFile(await pictureFile(900, 600));
  await sees('Set photo size');
  await userEvent.keyboard(key);
  // Waits until the dialog has gone, or the next key or press of a test could still land in it.
  await expect.poll(() => document.querySelector('.cropper-dialog')).toBeNull();
}

describe('a new room', () => {
  test('carries every step and survives a refusal; a double click makes one', async () => {
    const [, ben, vera] = stage.server.accounts;
    const newRoom = hearNewRooms();
    create();
    await field('group name').fill('<b>Launch</b>');
    await field('group description (optional)').click();
    await userEvent.keyboard(' a b ');
    // Five characters were typed, but the outer spaces do not count: `a b` makes 3, which is also
    // what is stored.
    await sees('3 / 220');
    await crop('{Enter}');
    await press('Next');
    await page.getByRole('radio', { name: 'Call with moderation' }).click();
    await press('Next');
    await toggle('Secure chat').click();
    await toggle('View conference information').click();
    await press('Next');
    for (const [person, role] of [[ben, 'Give admin permissions'] as const, [vera, 'Assign the status'] as const]) {
      await candidate(person.name).hover();
      await candidate(person.name).getByRole('button', { name: role }).click();
    }
    // Going back and on builds the step anew, so the picks have to outlive it. The 3 are the
    // creator and the two people picked.
    await press('Back', 'Next');
    await sees('Participants: 3');

    await refuse('POST', '/room/');
    await press('Create');
    await sees(SAVING_ERROR);
    await press('Close');
    // The second click falls into the save that the first began, and must not send another
    // request.
    await button('Create').dblClick();
    const room = await newRoom();
    expect(room).toMatchObject({
      name: '<b>Launch</b>',
      description: 'a b',
      supportedCallTypes: ['conference'],
      safeChat: 1,
      mobileOnlyMessageAccess: 1,
      showCallStatisticsAdminsOnly: 1,
      link: { duration: 0 },
      extensionNumber: expect.stringMatching(/\d/),
      avatar: { thumbnail: expect.anything() },
    });
    // The creator stands first and is left out here. The button for admin permissions gives status
    // 2, the other one status 4.
    expect(room.users?.slice(1)).toEqual([
      { id: ben.id, status: 2 },
      { id: vera.id, status: 4 },
    ]);
    // The markup in the name must be shown as it was typed, not turned into bold text.
    await sees('Subject: <b>Launch</b>');
    // One for the refused try and one for the room; a double click that counted twice would make
    // it 3.
    expect(await writes()).toHaveLength(2);
  });

  test('is led on and back by one step at a double click', async () => {
    create();
    // Were both clicks counted, this would already end at `Secure chat`, one step too far.
    await button('Next').dblClick();
    await sees('Call with moderation');
    await button('Next').dblClick();
    await sees('Secure chat');
    await button('Back').dblClick();
    await sees('Call with moderation');
  });

  test('gets those whose rows are pressed quickly where they stood', async () => {
    create(NEW_GROUP_STEPS.ADD_MEMBERS);
    await expect.element(firstCandidate()).toBeVisible();
    // The elements are kept from before the presses, and the checkboxes are read from these same
    // elements afterwards, so a list that was rebuilt in between would be noticed. Four picks and
    // the creator make 5.
    const rows = [...document.querySelectorAll('.person-row')].slice(0, 4);
    await pressWhereTheyStood(rows);
    await sees('Participants: 5');
    expect(rows.map((row) => row.querySelector('input')?.checked)).toEqual([true, true, true, true]);
  });

  test('as a channel without link or members asks first, and opens after a change of section', async () => {
    router.showParams.currentPage = 'contacts';
    // Stands in for the change of section: the tab is reported ready within the call, as `trigger`
    // runs its listeners at once.
    vi.spyOn(router, 'navigate').mockImplementation(() => {
      channel('chats-channel').trigger(APP_EVENTS.TAB_READY);
      return router;
    });
    const newRoom = hearNewRooms();
    create();
    // Spaces are no name, so `finish` puts in a generated one, which the end of the test expects
    // to begin with `Meeting_`.
    await field('group name').fill('   ');
    await toggle('Newsletter mode').click();
    await sees('New channel');
    await press('Next');
    expect(page.getByRole('switch').elements()).toHaveLength(1);
    await toggle('External link').click();
    await press('Next', 'Next', 'Create');
    await sees('You are the only participant in the channel');
    // `Add participants` is the answer that declines: it leads back to the form and makes nothing.
    // `Create` then asks once more, and `Continue` lets the room be made.
    await press('Add participants', 'Create', 'Continue');
    const room = await newRoom();
    expect([room.name, room.readOnly, room.link, room.extensionNumber]).toEqual([
      expect.stringMatching(/^Meeting_/),
      1,
      null,
      null,
    ]);
  });

  test('that becomes a channel leaves out the telephone numbers picked before', async () => {
    const newRoom = hearNewRooms();
    create(NEW_GROUP_STEPS.ADD_MEMBERS);
    await press('Add a number');
    await userEvent.keyboard('+79123456789{Tab}Desk{Enter}');
    await sees('Participants: 2');
    await press('Back', 'Back', 'Back');
    // The number was counted as the second participant. The change of `readOnly` takes it out of
    // the record, which leaves the creator alone and a `usersCount` of 1.
    await toggle('Newsletter mode').click();
    await press('Next', 'Next', 'Next', 'Create');
    expect(await newRoom()).toMatchObject({ readOnly: 1, usersCount: 1 });
  });

  test('passes over the permissions in both directions when there are none, and leaves no listener', async () => {
    runServerVersion('1.9.0');
    // The list of people stays unanswered while the modal closes, so a listener that still waits
    // for it would show up among those left over.
    await stage.server.knobs.hold('/user/list/1');
    const leftOver = watchListeners();
    create(NEW_GROUP_STEPS.DETAILS);
    // Enter leads on from the call types. The permissions are empty for this server version, so
    // `goTo` moves on to the participants, and `Back` passes over them the other way.
    await userEvent.keyboard('{Enter}');
    await sees('Adding participants');
    await press('Back');
    await sees('Possible call type');
    await userEvent.keyboard('{Escape}');
    await isClosed();
    expect(leftOver()).toEqual([]);
  });

  test('is not lost by Escape or a press beside, and no second one is made when an answer is lost', async () => {
    const newRoom = hearNewRooms();
    create();
    await field('group name').fill('Launch');
    await userEvent.keyboard('{Escape}');
    await sees('Close without saving?');
    // The second Escape closes the question, not the form.
    await userEvent.keyboard('{Escape}');
    await expect.element(field('group name')).toHaveValue('Launch');
    // Near the left edge, on the layer around the form and not on the form itself.
    await userEvent.click(document.querySelector('.popup-layout') as Element, { position: { x: 5, y: 300 } });
    await sees('Close without saving?');
    await userEvent.keyboard('{Escape}');
    await press('Next', 'Next', 'Next');

    await stage.server.knobs.loseAnswer({ method: 'POST', path: '/room/' });
    // The news does come here, but after the request has failed. The modal must therefore not take
    // the lost answer for a refusal before it has looked for the room.
    delayNews();
    await press('Create');
    expect((await newRoom()).name).toBe('Launch');
    expect(await writes()).toHaveLength(1);
  });

  test('is found again among the chats when the server could not tell of it either', async () => {
    const newRoom = hearNewRooms();
    create();
    await field('group name').fill('Launch');
    await press('Next', 'Next', 'Next');
    await firstCandidate().click();
    await loseRoom(stage.server.accounts[0].id);
    // The second press has to come upon the room that the first one made. A single write in the
    // record shows that it did not ask for another.
    await press('Create');
    expect((await newRoom()).usersCount).toBe(2);
    expect(await writes()).toHaveLength(1);
  });

  test('has what stands in the form also when it was changed after a lost answer, and is still one', async () => {
    const [anna, ben, vera, other] = fourPeople();
    const newRoom = hearNewRooms();
    // The search narrows the list to the person, so that the row is there to be pressed.
    const find = async ({ name }: { name: string }) => {
      await page.getByRole('searchbox').fill(name);
      return candidate(name);
    };
    create();
    await field('group name').fill('Launch');
    await crop('{Enter}');
    await press('Next', 'Next');
    await toggle('Secure chat').click();
    await press('Next');
    for (const person of [ben, vera]) await (await find(person)).click();
    await press('Add a number');
    await userEvent.keyboard('+79123456789{Tab}Desk{Enter}');
    await loseRoom(anna.id);

    // Ben was picked before and is unpicked by this press, while the other person is added. With
    // Vera's new role, the room on the server now differs from the form in its people as well as
    // in its settings.
    for (const person of [ben, other]) await (await find(person)).click();
    await (await find(vera)).hover();
    await button('Give admin permissions').click();
    await press('Back');
    await toggle('Secure chat').click();
    await press('Back');
    await toggle('External link').click();
    await press('Back', 'Remove the picture');
    await field('group name').fill('Landing');
    await field('group description (optional)').fill('On Monday');
    await toggle('Newsletter mode').click();
    await press('Next', 'Next', 'Next');
    // The room exists by now, so the changes go out by `PUT`. A refusal among them checks that a
    // further try neither makes a second room nor loses a change.
    await refuse('PUT', '');
    await press('Create');
    await sees(SAVING_ERROR);
    await press('Close', 'Create');

    const room = await newRoom();
    expect(room).toMatchObject({
      name: 'Landing',
      description: 'On Monday',
      readOnly: 1,
      safeChat: 0,
      link: null,
      extensionNumber: null,
      avatar: { thumbnail: { nameOnServer: 'default' } },
    });
    // Ben was in the room as it was first made and is out again, Vera has become an administrator,
    // and the telephone number went with the switch to a channel.
    expect(room.users).toEqual([
      { id: anna.id, status: 3 },
      { id: vera.id, status: 2 },
      { id: other.id, status: 0 },
    ]);
    expect(await roomsMade()).toBe(1);
  });

  test('makes way for a chat that the user asks for, but not with what has been entered', async () => {
    create();
    await sees('New group');
    // `makesWay` agrees as long as nothing has been entered, so the empty form closes. A name is
    // enough to keep the second one open.
    attention.uncover();
    await isClosed();

    create();
    await field('group name').fill('Launch');
    attention.uncover();
    await expect.element(field('group name')).toHaveValue('Launch');
  });

  test('that is made after its form was closed opens nothing', async () => {
    const heard = vi.fn();
    eventBus.on(APP_EVENTS.NEW_LOCAL_ROOM, heard);
    const told = vi.fn();
    eventBus.on(APP_EVENTS.NEW_ROOM, told);
    create(NEW_GROUP_STEPS.ADD_MEMBERS);
    // Held until the form has closed, so that the answer meets a modal that is gone.
    await stage.server.knobs.hold('/room/');
    await firstCandidate().click();
    await press('Create', 'Close');
    await isClosed();
    await stage.server.knobs.release();
    await expect.poll(() => told.mock.calls.length).toBe(1);
    await expect.poll(async () => (await stage.server.record()).requests.length).toBeGreaterThan(0);
    // The page has been told of the room, yet no local room was announced and no dialog came up,
    // as nobody waits for it any more.
    expect([heard.mock.calls, page.getByRole('dialog').query()]).toEqual([[], null]);
  });

  test('that is refused after its form was closed can be sent again as it was', async () => {
    const told = vi.fn();
    eventBus.on(APP_EVENTS.NEW_ROOM, told);
    create(NEW_GROUP_STEPS.ADD_MEMBERS);
    await stage.server.knobs.hold('/room/');
    await refuse('POST', '/room/');
    await firstCandidate().click();
    await press('Create', 'Close');
    await isClosed();
    // The refusal arrives after the form has gone. Its records were not released at closing,
    // because a save was running, so `Try again` can send the same people once more.
    await stage.server.knobs.release();
    await sees(/What you entered is not lost/);
    await press('Try again');
    await expect.poll(() => told.mock.calls.length).toBe(1);
    expect((await readRoom(told.mock.lastCall?.[0].conversation._id)).usersCount).toBe(2);
    expect(page.getByRole('dialog').query()).toBeNull();
  });

  test('Enter only picks a highlighted hit, and only adds the typed phones', async () => {
    const ben = stage.server.accounts[1];
    const newRoom = hearNewRooms();
    create(NEW_GROUP_STEPS.ADD_MEMBERS);
    await page.getByRole('searchbox').fill(ben.name);
    // Enter takes the highlighted hit, so the test waits until the highlight has come to Ben.
    await expect.poll(() => document.querySelector('.group-user__item--hover')?.textContent).toContain(ben.name);
    await userEvent.keyboard('{Enter}');
    await sees('Participants: 2');

    await press('Add a number');
    // The letter is dropped and the digits are set out as a telephone number. Enter does not add
    // it while the name is missing: it marks the name field as invalid, and the next typing lands
    // there.
    await userEvent.keyboard('+7912x3456789{Enter}');
    await expect.element(field('Number').first()).toHaveValue('+7 (912) 345-67-89');
    await expect.element(field('Name').first()).toHaveAttribute('aria-invalid', 'true');
    await userEvent.keyboard('Desk{Enter}');
    await sees('Participants: 3');
    await press('Add a number');
    // The same number under another name is still a duplicate.
    await userEvent.keyboard('+79123456789{Tab}Again{Enter}');
    await sees('Number is already added');
    closeAlert();
    // None of the presses of Enter so far may have sent the form.
    expect(await writes()).toEqual([]);

    await press('Create');
    expect((await newRoom()).usersCount).toBe(3);
  });
});

describe('an edit', () => {
  test('stays open after a refusal, and sends again only what failed', async () => {
    await edit();
    // The name carries a direction override, an invisible character, which must not reach the
    // server: `Launch 2` is expected there.
    await field('group name').fill('Launch\u202e 2');
    await crop('{Enter}');
    // The cancelled crop must leave the one taken before it, so a single picture goes out.
    await crop('{Escape}');
    await press(/^Participants/, 'Add participants');
    // In this step there is nothing to save until somebody is picked.
    await expect.element(button('Save')).toBeDisabled();
    await firstCandidate().click();
    await refuse('PUT', roomPath());
    await press('Save');
    await sees(SAVING_ERROR);
    await press('Close', 'Save');
    await isClosed();
    const rename = ['PUT', { name: 'Launch 2' }];
    const addition = ['POST', { new: [{ id: expect.any(String), status: 0 }] }];
    // The name was refused, yet the picture and the addition were still sent after it. The second
    // `Save` repeats the name alone.
    expect(await writes()).toEqual([rename, ['PUT avatar', expect.anything()], addition, rename]);
  });

  test('drops no request when it is closed while it saves, and lets the page reload only then', async () => {
    const moveToRoom = vi.fn();
    const reload = watchReload();
    await edit({ moveToRoom });
    await field('group name').fill('Launch 2');
    await press(/^Participants/, 'Add participants');
    await firstCandidate().click();
    // The reload is asked for before the save starts, and has to wait until the save lets go of
    // `pageReload`. Closing the form does not end the save, so it must not set off the reload
    // either.
    pageReload.request();
    await stage.server.knobs.hold(roomPath());
    await press('Save', 'Close');
    await isClosed();
    expect(reload).not.toHaveBeenCalled();
    await stage.server.knobs.release();
    await expect.poll(() => moveToRoom.mock.calls).toEqual([[stage.server.roomId]]);
    await expect.poll(() => reload.mock.calls.length).toBe(1);
    // The 12 members from before and the one picked.
    expect(await readRoom()).toMatchObject({ name: 'Launch 2', usersCount: 13 });
  });

  test('sends nothing after Cancel: no link that the room lacked, and no removal after a join', async () => {
    // The link is removed before the form opens, and the model is given without `link` and
    // `safeChat`, so the form starts with neither value. Switching them and cancelling must bring
    // back their absence, not a value that would be sent as a change.
    await asAnna(`PUT ${roomPath()}`, { link: { delete: stage.server.links.plain } });
    const { link, safeChat, ...model } = editableRoomOf(await loadChat());
    open({ isCreate: false, model });
    await press(/^Access by link/);
    await toggle('External link').click();
    await press('Cancel', 'Permissions');
    await toggle('Secure chat').click();
    await press('Cancel', /^Participants/);
    await sees('Total: 12');
    // Somebody joins while the list of participants is open. `Cancel` goes back to the edits noted
    // before that, and the newcomer must not be taken for somebody whom the user has removed.
    await asAnna(`POST ${roomPath()}`, { new: [{ name: 'Desk', phone: '4321' }] });
    await sees('Total: 13');
    await press('Cancel');
    await expect.element(field('group name')).toHaveValue('Weekly sync');
    await press('Save');
    await isClosed();
    // What `asAnna` has sent is not in this list.
    expect(await writes()).toEqual([]);
  });

  test('loses only what was changed in the step that Cancel undoes', async () => {
    await edit();
    await field('group name').fill('Launch 2');
    await press(/^Access by link/);
    await toggle('External link').click();
    await press('Cancel', 'Permissions');
    await toggle('Secure chat').click();
    // Another administrator, meanwhile.
    await asAnna(`PUT ${roomPath()}`, { description: 'Every Monday' });
    // The name had been changed before this step was entered, so `history` holds it. It stays, the
    // switch goes back, and the description is the one that the other administrator gave.
    await press('Cancel');
    await expect.element(field('group name')).toHaveValue('Launch 2');
    await press('Save');
    await isClosed();
    expect(await readRoom()).toMatchObject({ name: 'Launch 2', description: 'Every Monday', safeChat: 0 });
    // The new description is in the room but not in the request, as it is no change of this user.
    expect((await writes()).at(-1)).toEqual(['PUT', { name: 'Launch 2' }]);
  });

  test('refuses a broken picture, keeps the picture after a cancelled crop, and removes it when asked', async () => {
    await edit();
    const removal = button('Remove the picture');
    await expect.element(removal).not.toBeInTheDocument();
    // The type says PNG but the content is no picture, so a look at the type alone would let it
    // pass.
    chooseFile(new File(['no picture'], 'broken.png', { type: 'image/png' }));
    await sees('This file type is not supported');
    await press('Close');
    await crop('{Enter}');
    // `Cancel` takes back the step for the call type and must keep the picture that was chosen
    // before it.
    await press(/^Call type/, 'Cancel', 'Save');
    await isClosed();

    await edit();
    const picture = document.querySelector('.js-avatar') as HTMLImageElement;
    // Waits until the stored picture has loaded; before that its natural width is 0.
    await expect.poll(() => picture.naturalWidth).toBe(200);
    await crop('{Escape}');
    await press('Save');
    await isClosed();
    // The first crop was written, and the cancelled one has added nothing.
    expect(await writes()).toHaveLength(1);

    await edit();
    await press('Remove the picture', 'Save');
    await isClosed();
    expect((await readRoom()).avatar?.thumbnail?.nameOnServer).toBe('default');
    await edit();
    await expect.element(removal).not.toBeInTheDocument();
  });

  // Both rows end something beneath a form without input, so it has to close by itself and without
  // a question.
  test.each<[string, () => unknown]>([
    ['room', () => asAnna(`DELETE ${roomPath()}`)],
    ['session', () => loginUserManager.clear()],
  ])('ends with its %s', async (_, end) => {
    await edit();
    await end();
    await isClosed();
  });

  test('offers the call type only while no call of the room runs', async () => {
    const calls = recordCalls(stage);
    await edit();
    // The call begins while the form is open, so the entry has to follow it and not just be right
    // at the first rendering. Once the call is destroyed, the entry comes back.
    const call = calls.add(`3-${stage.server.roomId}`);
    await expect.element(page.getByText('Call type')).not.toBeVisible();
    call.destroy();
    await sees('without moderation');
  });
});

test('tells how many take part while a slow server still lists them', async () => {
  // The list is not released in this test, so the 12 has to come from somewhere other than its
  // answer.
  await stage.server.knobs.hold(`${roomPath()}/users`);
  await edit();
  await expect.element(button(/^Participants/)).toHaveTextContent('12');
  await press(/^Participants/);
  await sees('Total: 12');
});

test('offers nobody whom another administrator has just added', async () => {
  type Person = { _id: string; name: string };
  const { list } = (await asAnna('GET /user/list/1')) as unknown as { list: Person[] };
  const members = (await readRoom()).users?.map(({ id }) => id);
  // Two people outside the room. One is added while the form is open; the other shows that the
  // list lost just that one and was not emptied.
  const [fresh, other] = list.filter(({ _id }) => !members?.includes(_id)) as [Person, Person];
  await edit({ initialStep: EDIT_GROUP_STEPS.ADD_MEMBERS });
  await expect.element(candidate(fresh.name)).toBeVisible();
  await asAnna(`POST ${roomPath()}`, { new: [{ id: fresh._id, status: 0 }] });
  await expect.element(candidate(fresh.name)).not.toBeInTheDocument();
  await expect.element(candidate(other.name)).toBeVisible();
});

test('an invitation shows the link that the room has, and goes with it', async () => {
  await edit({ initialStep: EDIT_GROUP_STEPS.EXTERNAL_LINK });
  // Off and on again gives the room a new link, and a link made by this save is what brings up the
  // invitation.
  await toggle('External link').click();
  await toggle('External link').click();
  await press('Save');
  await sees('Access is provided by the link');
  // The dialog that is already open must change to the new link. Once that is deleted it has
  // nothing left to show, and closes.
  await asAnna(`PUT ${roomPath()}`, { link: { create: {} } });
  const { link } = await readRoom();
  await expect.element(page.getByRole('dialog')).toHaveTextContent(String(link?.url));
  await asAnna(`PUT ${roomPath()}`, { link: { delete: link?.url } });
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

/** Anna and Ben are in a call, and she adds Vera. */
async function addToCall() {
  const [anna, ben, vera] = stage.server.accounts;
  const moveToRoom = vi.fn();
  // `chatId` is Anna's own id here, so `send` takes the partner from `userInitiate`. Both callers
  // are excluded from the candidates, as they get their seats without being picked.
  open({
    isCreate: false,
    initialStep: EDIT_GROUP_STEPS.ADD_MEMBERS,
    model: { chatId: anna.id, name: 'Call', supportedCallTypes: ['regular_call'] },
    isPrivateCall: true,
    userInitiate: ben.id,
    excludeIds: [anna.id, ben.id],
    moveToRoom,
  });
  await candidate(vera.name).click();
  return moveToRoom;
}

test('a private call becomes a group of both as administrators, also at the second try', async () => {
  const [anna, ben, vera] = stage.server.accounts;
  const newRoom = hearNewRooms();
  const moveToRoom = await addToCall();
  // Makes the first try fail over the partner's details, before a room is asked for. The second
  // try must then seat each of the three once.
  await refuse('GET', `/user/detail/${ben.id}`);
  await press('Save');
  await sees(SAVING_ERROR);
  await press('Close', 'Save');
  const room = await newRoom();
  expect(room.users).toEqual([
    { id: anna.id, status: 3 },
    { id: ben.id, status: 2 },
    { id: vera.id, status: 0 },
  ]);
  expect(moveToRoom.mock.calls).toEqual([[room._id]]);
});

test('a private call becomes one group when an answer is lost, with those who are picked in the end', async () => {
  const [anna, ben, vera, other] = fourPeople();
  const newRoom = hearNewRooms();
  const moveToRoom = await addToCall();
  await loseRoom(anna.id, 'Save');
  await candidate(vera.name).click();
  await candidate(other.name).click();
  await press('Save');
  const room = await newRoom();
  // Vera was unpicked after the loss, so she is out and the other person is in, within the same
  // single room.
  expect(room.users?.map(({ id }) => id)).toEqual([anna.id, ben.id, other.id]);
  expect(moveToRoom.mock.calls).toEqual([[room._id]]);
  expect(await roomsMade()).toBe(1);
});
