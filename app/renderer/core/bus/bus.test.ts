import { expect, test, vi } from 'vitest';
import { channel, eventBus } from '.';

test('the latest answerer of a request answers, and its predecessor cannot silence it', () => {
  const [earlier, later] = [() => 'earlier', (name: string) => `hello ${name}`];
  channel('call-radio').reply('greeting', earlier);
  channel('call-radio').reply('greeting', later);
  channel('call-radio').stopReplying('greeting', earlier);

  expect(channel('call-radio').request('greeting', 'Anna')).toBe('hello Anna');
  expect(channel('calls-channel').request('greeting')).toBeUndefined();

  channel('call-radio').stopReplying('greeting');
  expect(channel('call-radio').request('greeting')).toBeUndefined();
});

test('a record that was given as the reply is the answer', () => {
  const conference = { id: 'a' };
  channel('conference-channel').reply('3-a:conference:model', conference);
  expect(channel('conference-channel').request('3-a:conference:model')).toBe(conference);
});

test('a callback is removed from its event whatever its context, and others stay', () => {
  const [leaving, staying] = [vi.fn(), vi.fn()];
  eventBus.on('ping', leaving, {}).on('ping', leaving, {}).on('ping', staying);

  eventBus.findAndRemoveRegisteredEvents([{ events: 'ping', callback: leaving }]);
  eventBus.trigger('ping');

  expect(leaving).not.toHaveBeenCalled();
  expect(staying).toHaveBeenCalledOnce();
});
