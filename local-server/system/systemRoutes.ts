import { z } from 'zod';
import { bare, found, ok, open, organization, signedIn } from '../core';
import { CONFERENCE_APPLICATION_ID } from '../media';
import { settingsOf } from './settings';

/** Behind it lie the extension numbers. */
const APPLICATION_PHONE_NUMBER = '78005550100';

export const systemRoutes = [
  open('GET /api/v2/test', () => ok()),

  open('GET /api/v2/test/organization', { query: z.object({ name: z.string() }) }, ({ query }) =>
    ok(found(query.name === organization.organizationId ? organization : undefined, 'Organization')),
  ),

  open('GET /api/v2/lang/list', ({ state }) => ok(settingsOf(state).languages)),

  open('GET /api/system/info', ({ state }) =>
    bare([{ name: 'ss', instanceList: [{ status: 'UP', version: settingsOf(state).version }] }]),
  ),

  open('GET /api/system/feature', ({ state }) =>
    bare(
      Object.entries(settingsOf(state).features).map(([name, isOn]) => ({
        name,
        enabled: Number(isOn),
        available: Number(isOn),
        attributes: {},
      })),
    ),
  ),

  open('GET /api/system/serverinfo', ({ state }) =>
    bare({
      version: settingsOf(state).version,
      artifact: 'local-server',
      name: 'Local server',
      group: 'nerlo-cordo',
      time: new Date().toISOString(),
      mark: state.options.mark,
    }),
  ),

  signedIn('GET /api/v2/vesko/info', ({ state, origin }) =>
    ok({
      applicationId: CONFERENCE_APPLICATION_ID,
      url: origin,
      applicationToken: '',
      socketUrl: origin,
      applicationPhoneNumber: settingsOf(state).features.telephony ? APPLICATION_PHONE_NUMBER : '',
      stun: null,
      turn: null,
    }),
  ),
];
