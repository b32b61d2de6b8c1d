import { expect, test } from 'vitest';
import { IconRegistry, iconList } from '.';

const registry = new IconRegistry(iconList);

test('an icon needs no context, and then has a blank before its own class', () => {
  const markup = registry.get('close', 'actions')?.string;
  expect(markup).toMatch(/^<svg class=" svg-icon__close"/);
  expect(registry.get('close', 'actions', {})?.string).toBe(markup);
  expect(registry.get('close', 'actions', null)?.toHTML()).toBe(markup);
});

test.each([
  ['no-such-icon', 'actions'],
  ['toString', 'actions'],
  [undefined, 'actions'],
  ['close', undefined],
  ['close', ''],
  ['actions', undefined],
  [undefined, undefined],
])('the name %j in the namespace %j gives nothing', (name, namespace) => {
  expect(registry.get(name, namespace)).toBeNull();
});

test.each(['nowhere', 'constructor'])('the unknown namespace "%s" is an error', (namespace) => {
  expect(() => registry.get('close', namespace)).toThrow(`Couldnt find icon namespace:${namespace}`);
});

test('the namespace decides which picture a name gives', () => {
  const check = (namespace: string) => registry.get('check', namespace)?.string;
  expect(check('ui.select')).toBe(check('select'));
  expect(check('keyboard-panel')).not.toBe(check('select'));
});
