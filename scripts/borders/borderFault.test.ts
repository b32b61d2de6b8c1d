/*
 * Pins the rules of borderFault in two tables, one of imports that must be refused and one of
 * imports that must pass. The paths are plain strings handed straight to the function, so the
 * files they name need not exist. The renderer rows rest on the real table in floors.ts, so moving
 * a folder there can change their outcome.
 */
import { expect, test } from 'vitest';
import { borderFault } from './borderFault';

// Matching the advice, and not just the refusal, shows which rule caught the import, since one
// rule could hide another. For example, '../../local-server' from app/main/a.ts joins to
// 'local-server', which must fail for lying outside app/ and not as an unknown area.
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
  ['app/ui/icon/a.ts', '../../renderer/core/bus', /lies below/],
  ['app/renderer/chats/a.ts', '../calls/CallsListView', /calls\/index\.ts/],
  ['app/renderer/calls/a.ts', '../chats', /calls lies below chats.*chat-info/],
  ['app/renderer/groups/a.ts', '../documents', /same floor.*contacts/],
  ['app/renderer/pages/about/a.ts', '../../startup/pageStartup', /same floor/],
  ['app/renderer/connection/a.ts', '../records/users', /lies below/],
  ['app/renderer/records/users/a.ts', '../../contacts', /lies below/],
  ['app/renderer/records/users/a.ts', '../rooms', /records\/users lies below records\/rooms/],
  ['app/renderer/records/users/a.ts', '..', /lies below/],
  ['app/renderer/records/chats/a.ts', '../users/UserModel', /records\/users\/index\.ts/],
  ['app/renderer/chats/a.ts', '../records/users/UserModel', /records\/users\/index\.ts/],
  ['app/renderer/novelty/a.ts', '../core/bus', /no floor.*floors\.ts/],
  ['app/renderer/chats/a.ts', '../records/novelty', /no floor.*floors\.ts/],
  ['app/renderer/chats/a.ts', '../core/host/testing', /tests and the gallery only/],
  ['app/main/main.ts', '../runtime/memory', /tests and the gallery only/],
  ['app/main/a.ts', '../../local-server', /outside app/],
  ['app/renderer/core/a.ts', '/app/renderer/chats', /path from here/],
])('refuses %s importing %s, and names the right place', (file, specifier, advice) => {
  expect(borderFault(file, specifier)).toMatch(advice);
});

// Each row sits close to a refused one. The host's entry file may load the engine folder that
// app/main/shell/a.ts may not, and records/chats may import records/users because users stands on
// a lower floor.
test.each([
  ['app/main/main.ts', '../runtime/chromium'],
  ['app/main/shell/a.ts', '../../runtime/api'],
  ['app/renderer/chats/a.ts', '../calls'],
  ['app/renderer/chats/a.ts', '../records/users/index'],
  ['app/renderer/records/chats/list/a.ts', '../ChatModel'],
  ['app/renderer/records/chats/a.ts', '../users'],
  ['app/renderer/records/index.ts', './calls'],
  ['app/renderer/startup/a.ts', '../records'],
  ['app/renderer/core/consts/index.ts', './chats'],
  ['app/renderer/connection/a.ts', '../components/popup'],
  ['app/renderer/core/a.test.ts', '../testing'],
])('lets %s import %s', (file, specifier) => {
  expect(borderFault(file, specifier)).toBeUndefined();
});
