/*
 * Keeps one audio view for each other member of the call, in a map keyed by member id. The
 * collection's events add and remove views, and a reset builds them all again. Two settings are
 * shared by all views: a change of speaker is handed on at once, while the output device is looked
 * up asynchronously and then passed to every view. A view that is added later starts with the last
 * device found, so it needs no lookup of its own.
 */
import type {
  ConferenceMemberModel,
  ConferenceMembersCollection,
  ConferenceModel,
  ConferenceStateModel,
} from '../../../call-engine';
import { BaseView, View } from '../../../components/view';
import { injector } from '../../../core/injector';
import { log } from '../../../core/logging';
import { ConferenceParticipantAudioView } from './ConferenceParticipantAudioView';

interface SoundOptions {
  conference: ConferenceModel;
  members: ConferenceMembersCollection;
  state: ConferenceStateModel;
}

/**
 * The sound of everybody else in a call, whichever page of tiles is shown. Its place never moves, unlike the window:
 * an audio element that is moved falls silent.
 */
@View({ className: 'conference-participants__sound js-conference-participants-audio' })
export class ConferenceAudioView extends BaseView<undefined, SoundOptions> {
  declare private audioSubviews: Map<unknown, ConferenceParticipantAudioView>;
  declare private audioOutputId: string;
  /**
   * The number of the latest lookup. A lookup that finds another number here after its wait is out
   * of date.
   */
  declare private lookups: number;
  declare private stopFollowingDevices: () => void;

  initialize(): void {
    const { members, state } = this.options;
    Object.assign(this, { audioSubviews: new Map(), audioOutputId: 'default', lookups: 0 });
    this.el.hidden = true;
    this.listenTo(members, 'add', this.appendParticipantAudio);
    this.listenTo(members, 'remove', this.removeParticipantAudio);
    this.listenTo(members, 'reset', this.renderAllParticipantsAudioStream);
    this.listenTo(state, 'change:speaker', this.handleSpeakerChange);
    this.listenTo(injector.get('settings.model'), 'change', this.followAudioOutput);
    const provider = injector.get('device.provider');
    // Kept in a constant because the provider must be given the same function again to remove it.
    const follow = () => void this.followAudioOutput();
    provider.addListenerOnDeviceChange(follow);
    this.stopFollowingDevices = () => provider.removeListenerOnDeviceChange(follow);
  }

  render(): this {
    this.renderAllParticipantsAudioStream();
    void this.followAudioOutput();
    return this;
  }

  renderAllParticipantsAudioStream(): void {
    // The old views go first, or appendParticipantAudio would find their ids in the map and keep
    // views that are bound to former models.
    this.dropAll();
    for (const member of this.options.members.models) this.appendParticipantAudio(member);
  }

  appendParticipantAudio(member: ConferenceMemberModel): void {
    // One's own voice is not played back, and a second call for the same id changes nothing.
    if (member.isMe() || !member.get('participant') || this.audioSubviews.has(member.id)) return;
    const view = new ConferenceParticipantAudioView({ model: member, state: this.options.state });
    this.audioSubviews.set(member.id, view);
    this.el.append(view.render().el);
    // The view has made its elements in render, so they are switched here to the device found
    // last, or stay on the system's if none has been found yet.
    view.setAudioOutput(this.audioOutputId);
    log.debug(`The ${member.id} participant's audio stream has been added`);
  }

  removeParticipantAudio(member: ConferenceMemberModel): void {
    const view = this.audioSubviews.get(member.id);
    if (!view) return;
    this.audioSubviews.delete(member.id);
    view.remove();
    log.debug(`The ${member.id} participant's audio stream has been deleted`);
  }

  handleSpeakerChange(): void {
    for (const view of this.audioSubviews.values()) view.handleSpeakerChange();
  }

  remove(): this {
    // Makes a lookup still under way out of date, so that its answer does not touch a removed
    // view.
    this.lookups++;
    this.stopFollowingDevices();
    this.dropAll();
    return super.remove();
  }

  /** Looked up once for all. Of two lookups under way the later one counts. */
  private async followAudioOutput(): Promise<void> {
    // If the count is 4, a first call takes 5 and a second takes 6. When the first gets its
    // answer, 5 is not 6 and it is dropped, whichever answer comes first.
    const lookup = ++this.lookups;
    const { audioOutputId } = injector.get('settings.model').media;
    try {
      const device = await injector.get('device.provider').getAudioOutput(audioOutputId);
      // Without a device id the former output stays in use, as it does after an error.
      if (lookup !== this.lookups || !device?.deviceId) return;
      this.audioOutputId = device.deviceId;
      for (const view of this.audioSubviews.values()) view.setAudioOutput(device.deviceId);
    } catch (error) {
      log.error('Can not find audio output in device provider', error);
    }
  }

  private dropAll(): void {
    for (const view of this.audioSubviews.values()) view.remove();
    this.audioSubviews.clear();
  }
}
