import { isUnanswered, type RequestFailure } from '../../connection/rest';
import { droppedEvents, outbox, PROOF_OF_LIFE_MS, sentEvents, socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CONFERENCE_STATE, callFailedUserReject } from '../../core/consts';
import { route } from '../../records/living';
import type { ConferenceModel } from '../conference/ConferenceModel';
import { ConferenceService } from '../conference/ConferenceService';
import type { ConferenceAttributes } from '../conference/records';
import { VeskoSDK } from '../library';
import { fetchOwnEntry, ownStatusIn } from './ownPlace';

const REFUSAL = 'conference_reject';
const EXIT = 'conference_exit';

/** So often the servers are asked who has the user's place in the call. */
const LOOK_MS = 1000;
/**
 * Whoever has taken the call on another device meanwhile is in the media service only once that has joined. Measured: on a
 * line that answers after three seconds, that takes 19 s from the answer on. Others count on somebody whose line is down for
 * as long as this, too.
 */
const ABSENCE_MS = 30_000;
/** For so long at most that service takes the way of a device whose line has died for open. */
const PRESENT_LOOKS = 30;
const isRefusal = (failure: RequestFailure) => failure.status !== undefined && !isUnanswered(failure);

interface CallCommand {
  confId?: string;
}

interface Farewell {
  readonly name: string;
  readonly command: CallCommand;
  /** Without a record the user has never been in it here. */
  readonly conference?: ConferenceModel;
}

interface Calls {
  find(confId: string): ConferenceModel | undefined;
  /** The user is in it again, on this device. */
  isCurrent(command: CallCommand): boolean;
  /** They have asked for a call here, and it may be this one. */
  isPlacing(): boolean;
}

/**
 * What the user has said to a call while the line was down: that they refuse it, take it back or leave it. Late, it would
 * throw them out of a call that they have taken on another device since. So it waits here, and is said only when no other
 * device has their place.
 */
export class LateFarewells {
  private readonly waiting = new Set<Farewell>();
  /** Written to the line, which may have been dead: the server has not confirmed them yet. */
  private readonly unconfirmed = new Set<Farewell>();
  private readonly holdReload = pageReload.createHold();

  constructor(private readonly calls: Calls) {}

  hear(): () => void {
    const toEach = (handle: (farewell: Farewell) => void) => {
      const names = [REFUSAL, 'conference_cancel', EXIT];
      const handleAs = (name: string) => (command: CallCommand) =>
        handle({ name, command, conference: this.calls.find(command.confId ?? '') });
      return Object.fromEntries(names.map((name) => [name, handleAs(name)]));
    };
    const confirm = (event?: CallCommand) => this.confirm(event?.confId);
    const stops = [
      route(
        droppedEvents,
        toEach((farewell) => this.keep(farewell)),
      ),
      route(
        sentEvents,
        toEach((farewell) => this.awaitConfirmation(farewell)),
      ),
      route(channel('socket-channel'), { [APP_EVENTS.SOCKET_CONNECT]: () => this.doubtUnconfirmed() }),
      route(eventBus, {
        [APP_EVENTS.CONFERENCE_REJECT_MINE]: confirm,
        [APP_EVENTS.CONFERENCE_CANCEL_MINE]: confirm,
        [APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT]: confirm,
        [APP_EVENTS.CONFERENCE_EXIT_MINE]: confirm,
        // With the line, this device also hears of an answer on another one, long before that is in the media service.
        [APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER]: (event) => this.drop(event?.confId),
      }),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }

  forget(): void {
    this.waiting.clear();
    this.unconfirmed.clear();
    this.holdReload(false);
  }

  /** The call rings again, because the server has not heard the refusal. Answers whether there was one. */
  refuseAgain(confId: string): boolean {
    const refusal = [...this.waiting].find((each) => each.command.confId === confId && wordToRinging(each) === REFUSAL);
    if (refusal) this.settle(refusal, REFUSAL);
    return refusal !== undefined;
  }

  private drop(confId?: string): void {
    for (const farewell of this.waiting) if (farewell.command.confId === confId) this.settle(farewell);
  }

  private awaitConfirmation(farewell: Farewell): void {
    this.unconfirmed.add(farewell);
    this.updateHold();
    setTimeout(() => {
      // An outage may last longer: what the next line finds here is doubted.
      if (!socketIOManager.isLoginned) return;
      this.unconfirmed.delete(farewell);
      this.updateHold();
    }, PROOF_OF_LIFE_MS);
  }

  private confirm(confId?: string): void {
    for (const farewell of this.unconfirmed) if (farewell.command.confId === confId) this.unconfirmed.delete(farewell);
    this.updateHold();
  }

  /** The line has been lost since. */
  private doubtUnconfirmed(): void {
    for (const farewell of this.unconfirmed) void this.wait(farewell);
    this.unconfirmed.clear();
  }

  private keep(farewell: Farewell): void {
    const { confId } = farewell.command;
    // What has not begun needs no end, but the server may know of the call already.
    outbox.remove(({ payload }) => (payload as CallCommand | undefined)?.confId === confId);
    void this.wait(farewell);
  }

  private async wait(farewell: Farewell): Promise<void> {
    this.waiting.add(farewell);
    this.updateHold();
    this.settle(farewell, await this.findLastWord(farewell));
  }

  /** Says the word, if there is one left to say. */
  private settle(farewell: Farewell, word?: string): void {
    if (!this.waiting.delete(farewell)) return;
    const { command } = farewell;
    const payload = word === REFUSAL ? { rejectType: callFailedUserReject, ...command } : command;
    if (word && !this.calls.isCurrent(command)) socketIOManager.emit(word, payload);
    this.updateHold();
  }

  private updateHold(): void {
    this.holdReload(this.waiting.size + this.unconfirmed.size > 0);
  }

  private async findLastWord(farewell: Farewell): Promise<string | undefined> {
    let absentSince: number | undefined;
    let presentLooks = 0;
    let wasAbsent = false;
    while (presentLooks < PRESENT_LOOKS && this.waiting.has(farewell)) {
      await new Promise((resolve) => setTimeout(resolve, LOOK_MS));
      // A look that tells nothing begins the time anew.
      const since = absentSince;
      absentSince = undefined;
      if (!socketIOManager.isLoginned) continue;
      try {
        const status = await findOwnStatus(farewell.command.confId ?? '');
        const isPresent = status === CONFERENCE_STATE.talking && (await isInMedia(farewell.conference));
        if (this.calls.isPlacing()) continue;
        if (status === CONFERENCE_STATE.calling) return wordToRinging(farewell);
        if (status !== CONFERENCE_STATE.talking || farewell.name === REFUSAL) return undefined;
        // A dead way does not open again: this is another device's.
        if (isPresent && wasAbsent) return undefined;
        if (isPresent) presentLooks++;
        else absentSince = since ?? Date.now();
        // Somebody may have taken the call that the user has cancelled, and talk to others by now: it is not theirs to end.
        if (absentSince && Date.now() - absentSince >= ABSENCE_MS) {
          return (await hasJoinedAnew(farewell.conference)) ? undefined : EXIT;
        }
        wasAbsent ||= isPresent === false;
      } catch (error) {
        // The call is over, or this device's place in it: who has come back has a new token.
        if (isRefusal(error as RequestFailure)) return undefined;
      }
    }
    return undefined;
  }
}

/**
 * Nobody can leave a call that still rings for them: their answer was lost with the line, and they refuse it. Who has been in
 * it is called anew.
 */
function wordToRinging({ name, conference }: Farewell): string | undefined {
  if (name !== EXIT || !conference?.isIncoming()) return name;
  return conference.get('participantToken') ? undefined : REFUSAL;
}

async function findOwnStatus(confId: string): Promise<number | undefined> {
  return ownStatusIn(
    await new Promise<ConferenceAttributes>((...outcome) => ConferenceService.getConference(confId, ...outcome)),
  );
}

/** Nothing when the service does not answer. */
async function isInMedia(conference?: ConferenceModel): Promise<boolean | undefined> {
  const token = conference?.get('participantToken');
  if (!conference || !token) return false;
  try {
    return await VeskoSDK.isOnline(conference.mediaAddress, token);
  } catch (failure) {
    if (isRefusal(failure as RequestFailure)) throw failure;
    return undefined;
  }
}

/** As somebody else for the media service, of whom this device's token tells nothing. */
async function hasJoinedAnew(conference?: ConferenceModel): Promise<boolean> {
  if (!conference) return false;
  const joinedId = (await fetchOwnEntry(conference))?.get('veskoUserId');
  const { myVeskoUserId } = conference.attributes;
  return Boolean(joinedId && myVeskoUserId) && joinedId !== myVeskoUserId;
}
