/*
 * Drives the guest sign-in form in a real browser page and checks three things: what the guest
 * sees, what the test server received and what stays in localStorage. A test opens a link, fills
 * the fields by their labels and submits, then compares the recorded requests. The link chosen and
 * the server version decide which way the form goes: name only, address required, or a mailed
 * code. Waits are stepped over with passSeconds, so the countdowns are checked to the second.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { loginUserManager } from '../../connection/session';
import { USER_TYPES } from '../../core/consts';
import { button, field, passSeconds, sees, signInStageEachTest } from '../../testing/signInStage';

const stage = signInStageEachTest();
const code = page.getByPlaceholder('Code');
const notifications = page.getByRole('checkbox', { name: 'Receive email notifications' });
const EMAIL = 'maria.l@partner.example';

/**
 * The link is matched as it stands in the request path, so an id with special characters has to be
 * passed already encoded.
 */
const sentBodies = async (link: string) =>
  (await stage.server.requests(`/signin/link/${link}`)).map(({ body }) => body);
const mails = async () => (await stage.server.record()).mails;

/**
 * The Email field has to be on screen: on a plain link with a current server the notifications box
 * must be ticked first.
 */
async function fillGuest(email = EMAIL): Promise<void> {
  await field('Email').fill(email);
  await field('Display name').fill('Maria');
}

/**
 * The focus is awaited because the form sets it in a later turn. Once it is there, the code
 * request has been answered and the code step is drawn.
 */
async function reachCodeStep(): Promise<void> {
  await stage.openJoinPage(stage.server.links.oneTimeCode);
  await fillGuest();
  await button('Sign in').click();
  await expect.element(code).toHaveFocus();
}

test('a name is enough for a link without a code, and the link remembers it', async () => {
  const { links, address } = stage.server;
  const frame = await stage.openJoinPage(links.plain);
  await expect.element(field('Display name')).toHaveFocus();
  // Fields are trimmed before they are measured: "Ma " counts as two characters and is refused,
  // while " Mia " passes and is sent as "Mia".
  await userEvent.keyboard('Ma ');
  await expect.element(button('Sign in')).toBeDisabled();
  await field('Display name').fill(' Mia ');
  await stage.attempt();

  expect(await sentBodies(links.plain)).toEqual([{ name: 'Mia', server: address }]);
  expect([stage.routes, loginUserManager.getUserType()]).toEqual([['chats'], USER_TYPES.EXTERNAL]);
  expect(localStorage.getItem('ls_login_external_user')).toBe('1');
  await expect.poll(() => localStorage.getItem('ls_link')).toContain(links.plain);

  // The name has to come back from the record stored under the link id, with nothing typed on the
  // second opening.
  frame.remove();
  await stage.openJoinPage(links.plain);
  await expect.element(field('Display name')).toHaveValue('Mia');
  await expect.element(button('Sign in')).toBeEnabled();
});

test('notifications need a valid address, for as long as they are wanted', async () => {
  await stage.openJoinPage(stage.server.links.plain);
  await notifications.click();
  await fillGuest('maria@');
  await sees('Invalid email');
  await expect.element(button('Sign in')).toBeDisabled();

  await notifications.click();
  await expect.element(button('Sign in')).toBeEnabled();
  // query() looks once and does not wait. That is enough here, since unticking hides the field and
  // clears the error before it enables the button awaited above.
  expect([field('Email').query(), page.getByRole('alert').query()]).toEqual([null, null]);

  await notifications.click();
  await fillGuest();
  await stage.attempt();
  expect(await sentBodies(stage.server.links.plain)).toMatchObject([{ email: EMAIL }]);
});

test('a server below 1.10.2 needs the address and sends no code', async () => {
  // The link asks for a code, but this version is too low for it, so the form takes the direct way
  // with a required address and no checkbox.
  await stage.server.knobs.setVersion('1.10.1');
  await stage.openJoinPage(stage.server.links.oneTimeCode);
  await field('Display name').fill('Maria');
  await expect.element(button('Sign in')).toBeDisabled();
  await fillGuest();
  await stage.attempt();

  expect(await sentBodies(stage.server.links.oneTimeCode)).toMatchObject([{ email: EMAIL, name: 'Maria' }]);
  expect([await mails(), notifications.query()]).toEqual([[], null]);
});

test('wrong codes lock the code step; after the lock the mailed code signs the guest in', async () => {
  await reachCodeStep();
  await sees('The code has been sent to mar***@partner.example');
  expect(page.getByRole('tab').query()).toBeNull();
  // Four characters are one too few for the button; five are enough, right or wrong.
  await code.fill('0000');
  await expect.element(button('Confirm')).toBeDisabled();
  await code.fill('00000');
  // The third refused code starts the lock, which then takes over the button's label.
  for (let count = 0; count < 3; count++) await stage.attempt();
  await sees('Incorrect confirmation code');
  await expect.element(button('Try again in 00:30')).toBeDisabled();

  passSeconds(31);
  const [mail] = await mails();
  await code.fill(mail?.code ?? '');
  await button('Confirm').click();
  await expect.poll(() => stage.routes).toEqual(['chats']);
  const { links, address } = stage.server;
  const guest = { email: EMAIL, name: 'Maria', server: address };
  const bodies = await sentBodies(links.oneTimeCode);
  expect(bodies).toEqual(['00000', '00000', '00000', mail?.code].map((password) => ({ ...guest, password })));
  // The stored record equals the guest without a password: the code goes into the request only,
  // not into localStorage.
  expect(JSON.parse(localStorage.getItem(links.oneTimeCode) ?? '')).toEqual(guest);
});

test('another code can be asked for after 91 seconds, and a refusal starts the wait again', async () => {
  await reachCodeStep();
  await sees('Code sending will be available in 01:30');
  passSeconds(90);
  // At 90 seconds the button is still hidden, and a role query does not find hidden elements; one
  // second later it is there.
  expect(button('Send code again').query()).toBeNull();
  passSeconds(1);
  await button('Send code again').click();
  await sees('Code sending will be available in 01:30');
  expect(await mails()).toHaveLength(2);

  passSeconds(91);
  // A refusal runs the same lock as a success, so the error text and a fresh countdown show
  // together.
  await stage.server.knobs.answerWith({ path: '/otp/generate/', status: 429, body: { errCode: 4100058 } });
  await button('Send code again').click();
  await sees('Too many requests, please try again later');
  await sees('Code sending will be available in 01:30');
});

test('back on the first step the wait goes on, until the address is edited', async () => {
  await reachCodeStep();
  passSeconds(10);
  await button('Back').click();
  await sees('Code sending will be available in 01:20');
  await expect.element(page.getByRole('tab', { name: 'Guest user' })).toBeVisible();
  await expect.element(field('Email')).toHaveValue(EMAIL);
  // Name and address are valid here; the running wait alone keeps the button disabled. Editing the
  // address ends that wait, and the next code step starts a full one.
  await expect.element(button('Sign in')).toBeDisabled();

  await field('Email').fill('mia@partner.example');
  await button('Sign in').click();
  await sees('The code has been sent to m***@partner.example');
  await sees('Code sending will be available in 01:30');
});

test('refused requests for a code are told, and count as no attempts', async () => {
  await stage.openJoinPage(stage.server.links.oneTimeCode);
  await fillGuest('anna@larkfield.example');
  // Three refusals would lock the code step. Here the button must stay usable after them, because
  // a refused code request is not counted.
  for (let count = 0; count < 3; count++) {
    await button('Sign in').click();
    await sees('This user already exists, please try logging in as an internal user');
  }

  await fillGuest();
  await button('Sign in').click();
  await expect.element(button('Confirm')).toBeVisible();
});

test('a double click asks for one code, and its answer does not hide the tabs from another form', async () => {
  await stage.server.knobs.hold('/otp/generate/');
  await stage.openJoinPage(stage.server.links.oneTimeCode);
  await fillGuest();
  await button('Sign in').dblClick();
  await page.getByRole('tab', { name: 'Internal user' }).click();
  // The held answer is let go only after the guest form was left. The internal sign-in that
  // follows gives it time to arrive before the tabs are checked.
  await stage.server.knobs.release();
  await stage.fill({ password: 'not the password' });
  await stage.attempt();

  expect(await stage.server.requests('/otp/generate/')).toHaveLength(1);
  await expect.element(page.getByRole('tab', { name: 'Guest user' })).toBeVisible();
});

// The guest's record is keyed by the bare link id, so an id equal to one of the app's own keys
// would otherwise prefill "Anna" and then replace that record.
test.for(['session', 'ls_user_data'])('the link id "%s" neither reads nor overwrites that record', async (linkUrl) => {
  localStorage.setItem(linkUrl, '{"name":"Anna"}');
  await stage.openSignIn({ linkUrl, linkData: {} });
  await expect.element(field('Display name')).toHaveValue('');
  await field('Display name').fill('Maria');
  await stage.attempt();

  await sees('The link is no longer valid');
  expect(localStorage.getItem(linkUrl)).toBe('{"name":"Anna"}');
});

// Slashes, dots and the question mark in the id must not change which address is called, so the
// request is looked up under the encoded id.
test('a link id stays one step of the path', async () => {
  await stage.openSignIn({ linkUrl: '../../user/signout?', linkData: {} });
  await field('Display name').fill('Maria');
  await stage.attempt();
  expect(await sentBodies('..%2F..%2Fuser%2Fsignout%3F')).toHaveLength(1);
});
