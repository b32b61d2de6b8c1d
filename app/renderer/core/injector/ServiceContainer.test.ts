/*
 * Pins down how the container treats the three kinds of entry, plain definition, factory and
 * protected function, and how it fails on an unknown key.
 */
import { expect, test, vi } from 'vitest';
import { ServiceContainer } from './ServiceContainer';

interface Services {
  shared: object;
  fresh: object;
  callback: () => string;
}

test('a service is made at first use and shared, a factory runs every time, a protected function is a value', () => {
  const container = new ServiceContainer<Services>();
  const makeShared = vi.fn(() => ({}));
  const callback = () => 'called';
  container.set('shared', makeShared);
  container.set(
    'fresh',
    container.factory(() => ({})),
  );
  // Without `protect` the container would take this for a definition, and `get` would return
  // "called".
  container.set('callback', container.protect(callback));

  // Registering alone must not run the definition.
  expect(makeShared).not.toHaveBeenCalled();
  expect(container.get('shared')).toBe(container.get('shared'));
  expect(container.get('fresh')).not.toBe(container.get('fresh'));
  expect(container.get('callback')).toBe(callback);
});

test('an unknown key is named in the error', () => {
  expect(() => new ServiceContainer<Services>().get('shared')).toThrow('Identifier "shared" is not defined.');
});
