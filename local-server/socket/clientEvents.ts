import type { User } from '../organization/records';
import type { ServerState } from '../ServerState';

type Handler = (state: ServerState, me: User, payload: Record<string, unknown>) => void;

/** What a logged-in client may send. Any other event is recorded and has no effect. */
export const clientEvents = new Map<string, Handler>([
  [
    'keepalive',
    (_state, me) => {
      me.lastSeen = Date.now();
    },
  ],
  [
    'set_donotdisturb',
    (state, me, payload) => {
      state.updateUser(me, { doNotDisturb: payload.state === true });
      state.sendTo(me._id, 'set_donotdisturb_self', { state: me.doNotDisturb });
    },
  ],
]);
