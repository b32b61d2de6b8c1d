import {
  type Conference,
  type ConferenceModel,
  orAbort,
  type Session,
  SessionListener,
  SessionOptions,
  VeskoSDK,
} from '../../call-engine';
import { loggable } from '../../connection/logging';
import { appStateManager } from '../../core/app-state';
import { log } from '../../core/logging';
import { showJoinFailure } from './showJoinFailure';

type Me = ReturnType<Conference['getMe']>;

/** For so long the others may count on somebody whose line is down. */
const OUTAGE_LIMIT_MS = 30_000;
const PAUSE_MS = 1000;

/** Whoever is refused would be refused again. */
const isRefusal = (error: unknown) => typeof (error as { status?: unknown } | null)?.status === 'number';

/**
 * A line that breaks off just then is no reason to end the call for both, nor is another device of the user that has
 * answered too, and has taken the place in the conference for a moment.
 */
async function joinThroughOutage(join: () => Promise<Session>, signal: AbortSignal): Promise<Session> {
  const giveUpAt = performance.now() + OUTAGE_LIMIT_MS;
  for (;;) {
    const joining = join();
    try {
      return await joining;
    } catch (error) {
      if (signal.aborted || isRefusal(error) || performance.now() > giveUpAt) throw error;
      log.warn('The call is joined again:', loggable(error));
    }
    await orAbort(new Promise((resolve) => setTimeout(resolve, PAUSE_MS)), signal);
  }
}

/** The call's connection to the conference media service. */
export class CallSession {
  conference?: Conference;
  private session?: Session;

  get me(): Me | undefined {
    return this.conference?.getMe();
  }

  /** Rejects as soon as `signal` aborts. */
  async join(model: ConferenceModel, signal: AbortSignal, handlers: Partial<SessionListener>): Promise<Conference> {
    const { veskoUrl, veskoApplicationId, stunServer, turnServer } = appStateManager.getVeskoConfig();
    const options = new SessionOptions();
    if (stunServer) options.setStunServer(stunServer);
    if (turnServer) options.setTurnServer(turnServer[0] ?? '', turnServer[1] ?? '', turnServer[2] ?? '');

    const address = `${veskoUrl}/${veskoApplicationId}/${model.get('veskoConfId')}`;
    const join = () => VeskoSDK.join(address, model.get('participantToken') ?? '', options, signal);
    const session = await joinThroughOutage(join, signal).catch((error) => {
      if (!signal.aborted) {
        log.error('Media conference creation failed, error:', loggable(error));
        showJoinFailure(error);
      }
      throw error;
    });
    session.setListener(Object.assign(new SessionListener(), handlers));
    this.session = session;
    this.conference = session.getConference() as Conference;
    return this.conference;
  }

  leave(): void {
    const { session } = this;
    this.session = undefined;
    this.conference = undefined;
    session?.setListener(null);
    try {
      VeskoSDK.exit2(session);
    } catch (error) {
      log.error('The media session was not left cleanly', error);
    }
  }
}
