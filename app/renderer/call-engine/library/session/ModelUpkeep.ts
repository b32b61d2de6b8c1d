/*
 * Applies the service's notifications, one after another, to the session's conference and to the
 * listener behind it. Texts queue up in `receive` until a conference exists. After a lost
 * connection a full fetch is compared with the model through the same create, update and delete
 * steps, so the listener gets ordinary events. For that, `expectFullFetch` has to be called when
 * the fetch is sent and `updateEntireModel` when its answer is there: locations notified in
 * between are newer than the answer and are skipped.
 */
import type { SessionListener } from '../SessionListener';
import type { Conference } from './Conference';
import { Participant, type ParticipantSession } from './Participant';
import { conferenceResource, type DetailedConferenceResource, messageResource, participantResource } from './resources';

export const CONFERENCE_LOCATION = '/';
export const MY_LOCATION = '/participants/me';

const PARTICIPANTS = '/participants/';
const MESSAGES = '/messages/';

/**
 * The narrow `fire` of ParticipantSession is replaced by one that takes any listener event with
 * its matching values.
 */
interface UpkeptSession extends Omit<ParticipantSession, 'fire'> {
  readonly conference: Conference | null;
  getApplicationId(): string;
  close(): void;
  fire<Name extends keyof SessionListener>(name: Name, ...values: Parameters<SessionListener[Name]>): void;
}

/** Keeps a session's conference in step with the service's notifications. They wait here until it exists. */
export class ModelUpkeep {
  private readonly notifications: string[] = [];
  /** What notifications have spoken of since the last full fetch was sent. */
  private readonly notifiedLocations = new Set<string>();
  /**
   * Guards against re-entry. A listener called from the loop may cause another `receive`; that
   * text is then only queued, and the outer loop takes it in its turn.
   */
  private isProcessing = false;

  constructor(private readonly session: UpkeptSession) {}

  receive(text: string): void {
    this.notifications.push(text);
    this.processNotifications();
  }

  /**
   * A deletion found out locally takes the queue like a notification, so it keeps its order and
   * also waits for the conference.
   */
  receiveDeletion(location: string): void {
    this.receive(JSON.stringify({ type: 'deleted', location }));
  }

  forgetNotifications(): void {
    this.notifications.length = 0;
  }

  expectFullFetch(): void {
    this.notifiedLocations.clear();
  }

  processNotifications(): void {
    if (this.isProcessing) return;
    this.isProcessing = true;
    // The conference is read anew in each round, as a notification can close the session. What is
    // still queued then stays where it is.
    while (this.session.conference && this.notifications.length > 0) {
      // Taken out before it is applied, so a text that fails is not tried again.
      const text = this.notifications.shift() ?? '';
      try {
        this.apply(this.session.conference, text);
      } catch (error) {
        // A broken text costs only itself; the loop goes on with the next one.
        console.warn(`Can't parse notification \`${text}\`:`, error);
      }
    }
    this.isProcessing = false;
  }

  /**
   * Tells the listener what happened while the connection was down. A notification can overtake the fetch, above all
   * when everybody comes back at once; what it said is then newer than the fetched state, and stays.
   */
  updateEntireModel(conference: Conference, resource: DetailedConferenceResource): void {
    const online = resource.participants.filter((participant) => participant.online);
    const onlineIds = new Set(online.map(({ id }) => id));
    // filter makes a new array, which matters below: removing a participant shortens the
    // conference's own list.
    const gone = conference.getParticipants().filter(({ id }) => !onlineIds.has(id));
    // Asked before each step, since a listener called by an earlier one may have closed the
    // session or let in a newer notification.
    const isOpenTo = (location: string) => this.session.conference && !this.notifiedLocations.has(location);

    // The order is what the listener sees: first the conference, then those who left, then changes
    // and arrivals.
    if (isOpenTo(CONFERENCE_LOCATION)) conference.update(resource);
    // Those who became known last leave first. `me` can't be among them, as getParticipants leaves
    // him out.
    for (const { id } of gone.reverse()) {
      if (isOpenTo(PARTICIPANTS + id)) this.deleteModelItem(conference, PARTICIPANTS + id);
    }
    for (const participant of online) {
      const location = PARTICIPANTS + participant.id;
      // Serves known and new participants alike, as an update for an unknown id creates him.
      if (isOpenTo(location)) this.updateModelItem(conference, location, participant);
    }
  }

  private apply(conference: Conference, text: string): void {
    // A bare number such as 4002 is valid JSON without a type. It falls through to the last branch
    // and is dropped without a warning.
    const { type, location, resource } = JSON.parse(text);
    if (type === 'created') this.createModelItem(conference, location, resource);
    else if (type === 'updated') this.updateModelItem(conference, location, resource);
    else if (type === 'deleted') this.deleteModelItem(conference, location);
    else return;
    // Noted only after it was applied, so a text that failed does not hold back the fetched state.
    // Messages are left out because no fetch contains them.
    if (!location.startsWith(MESSAGES)) this.notifiedLocations.add(location);
  }

  private createModelItem(conference: Conference, location: string, resource: unknown): void {
    if (location.startsWith(PARTICIPANTS)) {
      const participant = participantResource.parse(resource);
      // Somebody created offline is passed over, and addParticipant ignores one who is already
      // known.
      if (participant.online) conference.addParticipant(Participant.fromDTO(this.session, participant));
    } else if (location.startsWith(MESSAGES)) {
      // The sender's record is null for the listener when he is not, or no longer, in the
      // conference.
      const { sentBy, text } = messageResource.parse(resource);
      const { me } = conference;
      if (sentBy === this.session.getApplicationId()) this.session.fire('onMeReceivedMessageFromApplication', me, text);
      else this.session.fire('onMeReceivedMessageFromParticipant', me, text, conference.getParticipantById(sentBy));
    }
  }

  private updateModelItem(conference: Conference, location: string, resource: unknown): void {
    if (location === CONFERENCE_LOCATION) {
      conference.update(conferenceResource.parse(resource));
    } else if (location.startsWith(PARTICIPANTS)) {
      const participant = participantResource.parse(resource);
      // The id comes from the location: '/participants/vera' without its first 14 characters is
      // 'vera'.
      const known = conference.getParticipantById(location.slice(PARTICIPANTS.length));
      // Going offline counts as leaving, and an update for somebody unknown counts as his arrival.
      if (!participant.online) this.deleteModelItem(conference, location);
      else if (known) known.update(participant);
      else this.createModelItem(conference, location, participant);
    }
  }

  private deleteModelItem(conference: Conference, location: string): void {
    if (location === CONFERENCE_LOCATION) {
      // Closing comes first, so the listener finds the session already closed; the conference is
      // still handed over for its name.
      this.session.close();
      // The event carries the conference passed in, not the session's, which may be gone by now.
      this.session.fire('onConferenceEnded', conference);
    } else if (location === MY_LOCATION) {
      this.session.close();
      this.session.fire('onMeExpelled', conference.me);
    } else if (location.startsWith(PARTICIPANTS)) {
      const known = conference.getParticipantById(location.slice(PARTICIPANTS.length));
      // The exit is announced while his streams still have their suppliers; they are taken away
      // right after.
      if (known) conference.removeParticipant(known);
      known?.destroy();
    }
  }
}
