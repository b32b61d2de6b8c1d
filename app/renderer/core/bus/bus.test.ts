import { expect, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '.';
import type { Channel } from './channel';

interface Greetings {
  greeting: (name?: string) => string;
}

const radio = channel('call-radio') as unknown as Channel<Greetings>;

test('the latest answerer of a request answers, and its predecessor cannot silence it', () => {
  const [earlier, later] = [() => 'earlier', (name?: string) => `hello ${name}`];
  radio.reply('greeting', earlier);
  radio.reply('greeting', later);
  radio.stopReplying('greeting', earlier);

  expect(radio.request('greeting', 'Anna')).toBe('hello Anna');
  expect((channel('calls-channel') as unknown as Channel<Greetings>).request('greeting')).toBeUndefined();

  radio.stopReplying('greeting');
  expect(radio.request('greeting')).toBeUndefined();
});

test('what is no function is itself the answer', () => {
  radio.reply('greeting', 'Good morning');
  expect(radio.request('greeting')).toBe('Good morning');
});

test('a callback is removed from its event whatever its context, and others stay', () => {
  const { USER_LOGIN } = APP_EVENTS;
  const [leaving, staying] = [vi.fn(), vi.fn()];
  eventBus.on(USER_LOGIN, leaving, {}).on(USER_LOGIN, leaving, {}).on(USER_LOGIN, staying);

  eventBus.findAndRemoveRegisteredEvents([{ events: USER_LOGIN, callback: leaving }]);
  eventBus.trigger(USER_LOGIN);

  expect(leaving).not.toHaveBeenCalled();
  expect(staying).toHaveBeenCalledOnce();
});
