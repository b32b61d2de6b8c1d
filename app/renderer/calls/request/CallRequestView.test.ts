/*
 * Checks the life of a ringing call, in the host's window and in the page's own panel. The helper
 * ring() renders a view and gathers what happens into one array: sounds, socket messages, and the
 * view's events and callback. Tests compare that whole array, so the order of steps counts as much
 * as their presence. The stage's host plays the other end of the channel, both recording what was
 * sent and emitting answers.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { type ConferenceAttributes, ConferenceModel } from '../../call-engine';
import { claimKey } from '../../components/view';
import { ask } from '../../core/alerts';
import { channel } from '../../core/bus';
import { injector } from '../../core/injector';
import { inUsersTurn, stageEachTest, visibleLines } from '../../testing';
import { CallRequestView } from './CallRequestView';

const stage = stageEachTest();
const [INCOMING, OUTGOING] = [1, 2];

/**
 * Renders a request for the given call. The spies are set before render(), which starts the
 * ringtone at once, so "ring" comes first in the log.
 */
function ring(call: ConferenceAttributes) {
  const asked: string[] = [];
  const note = (name: string) => () => void asked.push(name);
  const model = new ConferenceModel({ _id: 'call', ...call });
  // The mock sends nothing on, and logs the name of the socket message alone.
  vi.spyOn(injector.get('socket.io.manager'), 'emit').mockImplementation((name) => void asked.push(name));
  const sounds = injector.get('sound.manager');
  vi.spyOn(sounds, 'startRingtone').mockImplementation(note('ring'));
  vi.spyOn(sounds, 'stopRingtone').mockImplementation(note('silence'));
  const view = new CallRequestView({ model, onClose: note('closed') });
  view.on('answer', note('answered')).on('remove', note('removed'));
  stage.onClose(() => view.remove());
  return { asked, model, view: view.render() };
}

test('the host shows an incoming call, and its answer keeps the request until the call begins', () => {
  const call = { name: 'Team', avatar: 'room/face', mediaType: 1, typeUnion: 3, usersCount: 5 };
  const { asked, view } = ring({ direction: INCOMING, ...call });
  // The host was asked to show the call, so the page's panel stays out of the document.
  expect(view.el.isConnected).toBe(false);
  const shown = {
    confId: 'call',
    confName: 'Team',
    confAvatar: 'room/face',
    confType: '1',
    confUsersCount: '5 participants',
  };
  expect(stage.host.sentOn('conference-start-call')).toEqual([
    [{ ...shown, confIsPrivate: false, confIsIncoming: true }],
  ]);

  // To the call before, which rang no longer when the press arrived.
  stage.host.emit('conference-answer-voice', 'true', 'earlier');
  // These carry another call's id, and the view compares it with its model's, so the log still
  // holds just the ring.
  stage.host.emit('conference-discard', 'true', 'earlier');
  expect(asked).toEqual(['ring']);
  stage.host.emit('conference-answer-voice', 'true', 'call');
  // The sound of the beginning call must not be silenced by the end of the request.
  view.remove();
  stage.host.emit('conference-discard', 'true', 'call');
  // Silence comes before the answer is sent. The later remove() adds no second silence, since the
  // view no longer rings, and the last discard finds no listener.
  expect(asked).toEqual(['ring', 'silence', 'conference_answer', 'answered', 'removed']);
  expect(stage.host.sentOn('conference-end-call')).toEqual([['true']]);
});

test('the window of an incoming call goes as soon as it is taken; a "Decline" that was on its way leaves the call', () => {
  const { asked, model } = ring({ direction: INCOMING, typeUnion: 1, name: 'Ben' });
  // Raised on the model, not through the view's own button, as when the call was taken elsewhere.
  model.trigger('answered', model);
  expect(stage.host.sentOn('conference-end-call')).toEqual([['true']]);
  stage.host.emit('conference-discard', 'true', 'call');
  // No conference_reject is in the log: close() skips it once the call is answered, but still
  // reports the closing and removes the view.
  expect(asked).toEqual(['ring', 'closed', 'silence', 'removed']);
});

test.each<[string, () => void]>([
  ['the host window', () => stage.host.emit('conference-discard', 'true', 'call')],
  ['the notification', () => channel('sw-channel').trigger('client:message', { action: 'call.cancel' })],
])('an incoming call is declined in %s', (_place, decline) => {
  const { asked } = ring({ direction: INCOMING, typeUnion: 1, name: 'Ben' });
  // The view acts on a cancel from this channel and ignores an accept, so the call goes on
  // ringing.
  channel('sw-channel').trigger('client:message', { action: 'call.accept' });
  decline();
  // The second one must add nothing, or the call would be rejected twice.
  decline();
  expect(asked).toEqual(['ring', 'conference_reject', 'closed', 'silence', 'removed']);
  // A call without a number of users gets an empty text for it.
  expect(stage.host.sentOn('conference-start-call')).toMatchObject([[{ confIsPrivate: true, confUsersCount: '' }]]);
});

test.each<[string, () => void]>([
  ['has failed to show', () => stage.host.emit('conference-request-shown', false)],
  ['has not shown for long', () => vi.advanceTimersByTime(8000)],
])('an incoming call whose window the host %s is taken in the page', async (_case, fail) => {
  // Faked before ring(), because render() sets the timer for the host's window. Real timers return
  // before the page is clicked.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { asked, view } = ring({ direction: INCOMING, typeUnion: 3, name: 'Team', usersCount: 5 });
  fail();
  vi.useRealTimers();
  expect(visibleLines(view.el)).toEqual(['Team', 'Incoming call', '5 participants']);

  // A late success takes the panel away again, and a failure after it brings the panel back. The
  // same element is used each time, so its button still works.
  stage.host.emit('conference-request-shown', true);
  expect(view.el.isConnected).toBe(false);
  stage.host.emit('conference-request-shown', false);
  // It may have come under a pointer that was about to press something else.
  const { x, y } = view.$('.js-start-audio-call')[0]?.getBoundingClientRect() ?? new DOMRect();
  expect(document.elementFromPoint(x + 20, y + 20)?.closest('button')).toBeNull();
  await page.getByRole('button', { name: 'Answer' }).click();
  // Taking the call detaches the panel at once, yet there is no "removed": the request lives on
  // until its owner removes it.
  expect([asked, view.el.isConnected]).toEqual([['ring', 'silence', 'conference_answer', 'answered'], false]);
});

test('an outgoing call is cancelled once, however often its button is pressed', async () => {
  const closeChat = vi.fn();
  // The chat claims Escape first, and the panel's later claim must keep the key from it.
  stage.onClose(claimKey('escape', 'chat', closeChat).release);
  const { asked, model, view } = ring({ direction: OUTGOING, typeUnion: 3, name: '<i>Team</i>', usersCount: 1 });
  // The panel is already drawn, so this changes the text of the count in place. The name with tags
  // must show as plain text.
  model.set({ usersCount: 2 });
  expect(visibleLines(view.el)).toEqual(['<i>Team</i>', 'Calling...', '2 participants']);
  const button = page.getByRole('button', { name: 'Hang up' });
  await userEvent.keyboard('{Escape}{Escape}');
  expect([closeChat.mock.calls, asked]).toEqual([[], ['ring']]);
  await button.click();
  // The panel takes half a second to slide out, so the view still has its button. A click on it
  // then adds nothing to the log.
  view.$('button').trigger('click');
  expect(asked).toEqual(['ring', 'conference_cancel', 'closed', 'silence', 'removed']);
  // Polled, since the element leaves the document when the slide has ended.
  await expect.poll(() => view.el.isConnected).toBe(false);
});

test.each([
  ['incoming', INCOMING, 'conference_answer'],
  ['outgoing', OUTGOING, 'conference_cancel'],
])('who is writing goes on when the panel of an %s call opens, until Tab leads into it', async (_, direction, act) => {
  const field = document.createElement('textarea');
  stage.page.append(field);
  field.focus();
  const { asked } = ring({ direction, typeUnion: 1, name: 'Ben' });
  // Brings the panel of the incoming call into the page. The outgoing call has its panel already,
  // and does not listen for this.
  stage.host.emit('conference-request-shown', false);
  await page.getByRole('alert').click();
  await userEvent.keyboard('I think{Enter}so{Escape}');
  // Enter made a new line in the field and Escape did nothing to the call: keys in a field stay
  // with the writer.
  expect([field.value, asked]).toEqual(['I think\nso', ['ring']]);

  // Tab moves the focus into the panel, so Enter now works its button.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(asked).toContain(act);
  await userEvent.keyboard('.');
  // The dot lands in the field, so the focus went back there when the panel was gone.
  expect(field.value).toBe('I think\nso.');
});

test('neither Enter nor a blank answers the question that the panel of a call covers', async () => {
  const answered = vi.fn();
  inUsersTurn(() => void ask({ title: 'Close without saving?', answers: [{ title: 'Close' }] }).then(answered));
  const { view } = ring({ direction: OUTGOING, typeUnion: 1, name: 'Ben' });
  await userEvent.keyboard('{Enter}');
  (page.getByRole('button', { name: 'Close' }).element() as HTMLElement).focus();
  // The focus is on a button inside the dialog, not in a field, so the panel swallows both Enter
  // and the blank at the end. Shift passes.
  await userEvent.keyboard('{Shift}{Enter}{Shift} ');
  expect(answered).not.toHaveBeenCalled();

  // Ends the panel's hold on the keyboard, after which the same Enter reaches the dialog's button.
  view.remove();
  await userEvent.keyboard('{Shift}{Enter}');
  await expect.poll(() => answered.mock.calls).toEqual([[true]]);
});
