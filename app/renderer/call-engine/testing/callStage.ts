/*
 * Sets up a signed-in user with a bound call manager before each test, and gives the test short
 * ways to place calls. The stage is the server stage with four methods added; they read the shared
 * `callManager`, so they work only while a test runs. `joinGroupCall` builds on `call`, and both
 * return after polling has seen the expected state. The setup goes from the SDK through the
 * injected screens and the manager's binding to the sign-in, since the login event has to find the
 * manager listening.
 */
import { beforeEach, expect } from 'vitest';
import { userApiService } from '../../connection/rest';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { soundManager } from '../../core/sounds';
import { callUser, startOutgoingCall } from '../../records/calls';
import { ChatModel } from '../../records/chats';
import { UserDetailService, type UserFields } from '../../records/users';
import { loadSettingsView } from '../../settings';
import { type ServerStage, stageWithServerEachTest } from '../../testing';
import { type CallScreens, type ConferenceModel, callManager, VeskoSDK, VeskoSDKOptions } from '..';
import { PlainRequest } from './PlainRequest';
import { PlainWindow } from './PlainWindow';
import { PATIENTLY } from './sights';

type Appearance = Parameters<ServerStage['server']['knobs']['joinCall']>[2];

export interface CallStage extends ServerStage {
  idOf(login: string): string;
  /** What rings or is dialled now. */
  request(): PlainRequest | null;
  /** Calls "Weekly sync", and waits until Anna is in the call together with so many sample people, seen and heard. */
  joinGroupCall(people: number, appearance?: Appearance): Promise<ConferenceModel>;
  /** A room's id ("3-…") or a user's. Waits for the server to have made the call. */
  call(to: string): Promise<void>;
}

/**
 * Anna, signed in and connected, with the call manager bound. Calls are the local server's, with real media. Whatever
 * screen is not given does its work and shows nothing.
 */
export function callStageEachTest(screens: Partial<CallScreens> = {}): CallStage {
  // The cast runs ahead of the facts: the four added methods exist only after the `Object.assign`
  // below.
  const stage = stageWithServerEachTest() as CallStage;

  Object.assign(stage, {
    idOf(login) {
      const account = stage.server.accounts.find((each) => each.login === login);
      if (!account) throw new Error(`Nobody signs in as ${login}`);
      return account.id;
    },
    request: () => callManager.callRequestView as PlainRequest | null,
    async call(to) {
      if (to.startsWith('3-')) {
        const chat = new ChatModel({ roomID: to });
        await chat.fetch();
        startOutgoingCall(chat);
        chat.release();
      } else {
        // The two callbacks are the promise's resolve and reject, in that order, so a failed
        // lookup rejects `call` instead of leaving it waiting.
        callUser(await new Promise<UserFields>((...outcome) => UserDetailService.getUserDetail(to, ...outcome)));
      }
      // Starting a call returns before there is an id, and `joinGroupCall` needs that id to add
      // people.
      await expect.poll(() => callManager.conference?.id, PATIENTLY).toBeDefined();
    },
    async joinGroupCall(people, appearance) {
      await stage.call(`3-${stage.server.roomId}`);
      const conference = callManager.conference as ConferenceModel;
      // Fetches the server's record anew on each poll, because the event may arrive after the id
      // is known.
      const isRung = async () => (await stage.server.record()).events.some(({ name }) => name === 'conference_create');
      await expect.poll(isRung, PATIENTLY).toBe(true);
      // Comes after the server has noted the creation; before that there may be no conference to
      // add people to.
      await stage.server.knobs.addCallParticipants(conference.id as string, people, appearance);
      await expect.poll(() => conference.get('active'), PATIENTLY).toBe(true);
      // The members include Anna herself: with `people` 3 the poll waits for 4.
      await expect.poll(() => conference.members.length, PATIENTLY).toBe(people + 1);
      return conference;
    },
  } satisfies Partial<CallStage>);

  beforeEach(async () => {
    await VeskoSDK.initialize(new VeskoSDKOptions());
    // The given screens are spread last and so replace the plain ones of the same name. They have
    // to be in the injector before a call asks for them.
    injector.set('call.screens', {
      loadConferenceView: async () => PlainWindow,
      CallRequestView: PlainRequest,
      loadSettingsView,
      ...screens,
    });
    const [devices, streams] = [injector.get('device.provider'), injector.get('media.stream.service')];
    callManager.init(socketIOManager, undefined, devices, streams, soundManager, log);
    // The manager and the channel are shared by the page, so listeners left here would also answer
    // in the next test.
    stage.onClose(() => {
      callManager.stopListening();
      channel('conference-channel').off();
    });

    await stage.signIn();
    runServerVersion('1.11.0');
    // Turns the callback pair into a promise, so the configuration is stored before the login
    // event goes out. A failed request fails the setup.
    await new Promise<void>((resolve, reject) => {
      userApiService.veskoInfo((info) => {
        appStateManager.updateVeskoConfig(info);
        resolve();
      }, reject);
    });
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    // The test body must not start before the socket is logged in, since calls go through it.
    await expect.poll(() => socketIOManager.isLoginned).toBe(true);
  });
  return stage;
}

export { PlainWindow } from './PlainWindow';
