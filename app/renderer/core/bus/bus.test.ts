import { expect, test, vi } from 'vitest';
import { channel, eventBus } from '.';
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
  const [leaving, staying] = [vi.fn(), vi.fn()];
  eventBus.on('ping', leaving, {}).on('ping', leaving, {}).on('ping', staying);

  eventBus.findAndRemoveRegisteredEvents([{ events: 'ping', callback: leaving }]);
  eventBus.trigger('ping');

  expect(leaving).not.toHaveBeenCalled();
  expect(staying).toHaveBeenCalledOnce();
});
