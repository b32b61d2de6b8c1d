import Backbone from 'backbone';
import { APP_EVENTS, eventBus } from '../core/bus';
import { injector } from '../core/injector';
import type { OutgoingCall } from '../records/calls';
import { followConferences } from '../records/chats';
import type { Stage } from './openStage';

/** Binds a call manager that places no call and notes those it is asked for or told to end, until the stage closes. */
export function recordCalls(stage: Pick<Stage, 'onClose'>) {
  const manager = {
    asked: [] as OutgoingCall[],
    /** In the order of the clicks, as "leave" or "end for all" with the room's id. */
    ended: [] as string[],
    isCalling: false,
    activeRoomID: undefined as string | undefined,
    placement: undefined as 'docked' | 'small' | 'full' | undefined,
    conferenceCollection: new Backbone.Collection(),
    canCall: () => !manager.isCalling,
    isInCallOf: (roomID?: string | null) => Boolean(roomID) && manager.activeRoomID === roomID,
    getActiveCallRoomId: () => manager.activeRoomID,
    isCallingModal: () => manager.placement === 'docked',
    isCallingSmallModal: () => manager.placement === 'small',
    isCallingFullScreen: () => manager.placement === 'full',
    finishConference: ({ roomID }: { roomID?: string | null }) => void manager.ended.push(`leave ${roomID}`),
    cancelConference: ({ roomID }: { roomID?: string | null }) => void manager.ended.push(`end for all ${roomID}`),
  };
  eventBus.on(APP_EVENTS.START_OUTGOING_CALL, (call) => manager.asked.push(call));
  injector.set('call.manager', manager);
  stage.onClose(followConferences(manager.conferenceCollection));
  stage.onClose(() => injector.set('call.manager', undefined as never));
  return manager;
}
