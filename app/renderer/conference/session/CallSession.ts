import {
  type Conference,
  type ConferenceModel,
  orAbort,
  type Session,
  SessionListener,
  SessionOptions,
  UnopenedError,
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

/** With a refusal, and whoever is refused would be refused again. */
const wasAnswered = (error: unknown) => typeof (error as { status?: unknown } | null)?.status === 'number';

/**
 * A line that breaks off just then is no reason to end the call for both, nor is another device of the user that has
 * answered too, and has taken the place in the conference for a moment.
 */
async function joinThroughOutage(
  join: () => Promise<Session>,
  signal: AbortSignal,
  onFailure: (error: unknown) => Promise<void>,
): Promise<Session> {
  const giveUpAt = performance.now() + OUTAGE_LIMIT_MS;
  for (;;) {
    const joining = join();
    try {
      return await joining;
    } catch (error) {
      if (signal.aborted || wasAnswered(error) || performance.now() > giveUpAt) throw error;
      log.warn('The call is joined again:', loggable(error));
      await onFailure(error);
    }
    await orAbort(new Promise((resolve) => setTimeout(resolve, PAUSE_MS)), signal);
  }
}

/** The call's connection to the conference media service. */
export class CallSession {
  conference?: Conference;
  private session?: Session;

  /** `onTakenElsewhere` is called when the way for the media stays closed because another device of the user has it. */
  constructor(private readonly onTakenElsewhere: () => void) {}

  get me(): Me | undefined {
    return this.conference?.getMe();
  }

  /** Rejects as soon as `signal` aborts. */
  async join(model: ConferenceModel, signal: AbortSignal, handlers: Partial<SessionListener>): Promise<Conference> {
    const { stunServer, turnServer } = appStateManager.getVeskoConfig();
    const options = new SessionOptions();
    if (stunServer) options.setStunServer(stunServer);
    if (turnServer) options.setTurnServer(turnServer[0] ?? '', turnServer[1] ?? '', turnServer[2] ?? '');

    const address = model.mediaAddress;
    const token = model.get('participantToken') ?? '';
    const join = () => VeskoSDK.join(address, token, options, signal);
    const lookElsewhere = async (error: unknown) => {
      // What was open before is replaced by now, so it is no way of this device's that the service takes for open.
      const isTaken = error instanceof UnopenedError && (await VeskoSDK.isOnline(address, token).catch(() => false));
      if (isTaken && !signal.aborted) this.onTakenElsewhere();
    };
    const session = await joinThroughOutage(join, signal, lookElsewhere).catch((error) => {
      if (!signal.aborted) {
        log.error('Media conference creation failed, error:', loggable(error));
        showJoinFailure(error);
      }
      throw error;
    });
    session.setListener(Object.assign(new SessionListener(), { onTakenElsewhere: this.onTakenElsewhere }, handlers));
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
