/*
 * Checks the frame that slides over the info panel: who owns its content, how its head is steered
 * and what Escape does. Opening and emptying both wait on a timer in the frame, so the tests use
 * fake timers and run the pending step by hand after each action.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { stageEachTest } from '../../testing';
import { InfoPanelDetailsView } from './InfoPanelDetailsView';

const stage = stageEachTest();
/**
 * The least that the frame accepts as content, with spies on removal and on clicks of the action
 * button.
 */
const content = () => ({ el: document.createElement('p'), render() {}, remove: vi.fn(), onActionBtnClick: vi.fn() });
let frame: InfoPanelDetailsView;

beforeEach(() => {
  frame = stage.show(new InfoPanelDetailsView());
  // Just these two are faked, which is enough to hold the frame's delayed steps.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
});
afterEach(() => void vi.useRealTimers());

test('the content steers the head and gets its clicks, until another takes its place', () => {
  const members = content();
  frame.renderSubviewTemplate('Members', members, { hasActionButton: true });
  vi.runOnlyPendingTimers();
  frame.$('.js-action-button').trigger('click');
  expect([frame.isOpen, members.onActionBtnClick.mock.calls.length]).toEqual([true, 1]);

  eventBus.trigger(APP_EVENTS.DETAILS_CHANGE_PANEL_TITLE, '<b>2 chosen</b>');
  eventBus.trigger(APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE, true);
  // The markup comes back letter for letter, which shows that titles are set as text.
  expect([frame.$('.js-panel-name').text(), frame.$('.js-action-button').prop('hidden')]).toEqual([
    '<b>2 chosen</b>',
    true,
  ]);

  frame.renderSubviewTemplate('Media', content());
  vi.runOnlyPendingTimers();
  // Members was removed once, by the content that replaced it, and the frame stayed open
  // throughout.
  expect([frame.isOpen, members.remove.mock.calls.length]).toEqual([true, 1]);
  expect(frame.$('.js-panel-name').text()).toBe('Media');
});

// Going back leaves an emptying step waiting. The second pass opens new content before that step
// has run, which must cancel it: the second view then has 0 removals and the frame is open. Only
// the last "back" is left to run its step, giving one removal each.
test('"back" removes the content, but not one that was opened straight after it', () => {
  const [first, second] = [content(), content()];
  for (const view of [first, second]) {
    frame.renderSubviewTemplate('Details', view);
    vi.runOnlyPendingTimers();
    expect([frame.isOpen, view.remove.mock.calls.length]).toEqual([true, 0]);
    frame.$('.js-panel-back').trigger('click');
  }
  vi.runOnlyPendingTimers();
  expect([frame.isOpen, first.remove.mock.calls.length, second.remove.mock.calls.length]).toEqual([false, 1, 1]);
});

test('Escape goes back, and passes a frame that is hidden', () => {
  const closeChat = vi.fn();
  channel('app-channel').on('escape.chat', closeChat);
  // The closings add up over both rounds: a visible frame keeps the key to itself (0), a hidden
  // one closes too but passes it on to the chat (1).
  for (const [isHidden, closings] of [
    [false, 0],
    [true, 1],
  ] as const) {
    appStateManager.addEscapedEvent('chat');
    frame.renderSubviewTemplate('Details', content());
    vi.runOnlyPendingTimers();
    frame.el.hidden = isHidden;
    document.body.dispatchEvent(new KeyboardEvent('keydown', { keyCode: 27, bubbles: true }));
    vi.runOnlyPendingTimers();
    expect([frame.isOpen, closeChat.mock.calls.length]).toEqual([false, closings]);
  }
});
