import { expect, test } from 'vitest';
import { borderFault } from './borderFault';

test.each([
  ['app/main/shell/a.ts', '../../renderer/core/bus', /message or a record in app\/shared/],
  ['app/main/shell/a.ts', '../../runtime/chromium', /app\/runtime\/api only/],
  ['app/main/shell/a.ts', 'x11', /Only app\/runtime/],
  ['app/runtime/api/a.ts', '../../shared/channels', /never heard/],
  ['app/shared/a.ts', '../main/shell/b', /neither side/],
  ['app/shared/a.ts', 'node:fs', /no Node\.js/],
  ['app/bridge/a.ts', '../renderer/core/host', /A bridge knows/],
  ['app/renderer/chats/a.ts', '../../main/shell/b', /through its bridge/],
  ['app/renderer/core/bus/a.ts', '../../connection/session', /lies below/],
  ['app/renderer/components/popup/a.ts', '../../chats', /lies below/],
  ['app/renderer/calls/a.ts', '../chats/ChatListView', /chats\/index\.ts/],
  ['app/renderer/chats/a.ts', '../core/host/testing', /tests and the gallery only/],
  ['app/main/main.ts', '../runtime/memory', /tests and the gallery only/],
  ['app/main/a.ts', '../../local-server', /outside app/],
])('refuses %s importing %s, and names the right place', (file, specifier, advice) => {
  expect(borderFault(file, specifier)).toMatch(advice);
});

test.each([
  ['app/main/main.ts', '../runtime/chromium'],
  ['app/main/shell/a.ts', '../../runtime/api'],
  ['app/renderer/calls/a.ts', '../chats'],
  ['app/renderer/core/consts/index.ts', './chats'],
  ['app/renderer/connection/a.ts', '../components/popup'],
  ['app/renderer/core/a.test.ts', '../testing'],
])('lets %s import %s', (file, specifier) => {
  expect(borderFault(file, specifier)).toBeUndefined();
});
