import Backbone from 'backbone';
import { expect, test } from 'vitest';
import { injector, type PageServices } from '../core/injector';
import { log } from '../core/logging';
import { stageEachTest } from '../testing';

stageEachTest();

test.each<keyof PageServices>([
  'consts',
  'config',
  'endpoint.config',
  'apihost',
  'endpoint',
  'app.target',
  'app.state.manager',
  'login.user.manager',
  'localstorage.manager',
  'localization.manager',
  'socket.io.manager',
  'dialog.service',
  'device.type.provider',
  'media.devices',
  'media.devices.constraints',
  'media.permissions',
  'device.provider',
  'media.stream.service',
  'media.stream.render',
  'settings.model',
  'resources.model',
  'icon.list',
  'icon.registry',
])('"%s" can be made, and is shared', (key) => {
  const service = injector.get(key);
  expect(service).toBeTruthy();
  expect(injector.get(key)).toBe(service);
});

test.each<new () => { injector: unknown; log: unknown }>([Backbone.Model, Backbone.Collection, Backbone.View])(
  'models, collections and views carry the container and the log (%#)',
  (Kind) => {
    const { injector: own, log: ownLog } = new Kind();
    expect([own === injector, ownLog === log]).toEqual([true, true]);
  },
);
