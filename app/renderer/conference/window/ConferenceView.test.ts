import Backbone from 'backbone';
import { beforeEach, expect, test } from 'vitest';
import { callManager, VeskoSDK, VeskoSDKOptions } from '../../call-engine';
import { seesMovingPicture } from '../../call-engine/testing/sights';
import { userApiService } from '../../connection/rest';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import { soundManager } from '../../core/sounds';
import { stageWithServerEachTest } from '../../testing';
import { loadConferenceView } from '..';
import type { ConferenceView } from './ConferenceView';

const stage = stageWithServerEachTest();

class SilentRequest extends Backbone.View<undefined> {
  close() {
    this.remove();
  }
}

beforeEach(async () => {
  await VeskoSDK.initialize(new VeskoSDKOptions());
  await stage.signIn();
  runServerVersion('1.11.0');
  stage.page.innerHTML =
    '<header id="header"><div id="conference-small-mode" class="conference conference--small"></div></header>' +
    '<div id="conference-full-mode" class="conference conference--full"></div>';
  injector.set('call.screens', { loadConferenceView, CallRequestView: SilentRequest as never });
  injector.set('call.manager', callManager);
  callManager.init(socketIOManager, undefined, undefined, undefined, soundManager as never, log);
  stage.onClose(() => callManager.stopListening());
  await new Promise((resolve) =>
    userApiService.veskoInfo((info) => resolve(appStateManager.updateVeskoConfig(info as never))),
  );
  eventBus.trigger(APP_EVENTS.USER_LOGIN);
  await expect.poll(() => socketIOManager.isLoginned).toBe(true);
});

const view = () => callManager.conferenceView as ConferenceView;

async function callBen() {
  const [anna, ben] = stage.server.accounts;
  const roomID = `1-${anna?.id}-${ben?.id}`;
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, { targetID: ben?.id, typeMedia: 1, typeUnion: 1, roomID });
  await expect.poll(() => callManager.conference?.id).toBeTruthy();
  const confId = String(callManager.conference?.id);
  await stage.server.knobs.joinCall(confId, ben?.id ?? '');
  await expect.poll(() => view()?.isRendered, { timeout: 15000 }).toBe(true);
  return { confId, ben };
}

test('two people hear and see each other, in a second call as in the first', async () => {
  for (const _ of [1, 2]) {
    const { confId, ben } = await callBen();
    await seesMovingPicture(view().$('#video')[0] as HTMLVideoElement);
    await stage.server.knobs.leaveCall(confId, ben?.id ?? '');
    await expect.poll(() => callManager.isCalling).toBe(false);
  }
});
