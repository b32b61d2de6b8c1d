/*
 * Gives one conference member their audio elements and keeps these in step with the member's
 * streams and the `speaker` state. A render fills the template, attaches the main stream to the
 * first element and then runs the handler for the secondary stream, which also answers later
 * changes of the model. The elements are told apart only by their order in the template.
 */
import type { ConferenceMemberModel, ConferenceStateModel, VeskoMediaStream } from '../../call-engine';
import { BaseView, View } from '../../components/view';
import { log } from '../../core/logging';
import { ListenToModel } from '../../core/mvc';
import conferenceParticipantAudioTemplate from './conferenceParticipantAudioTemplate.hbs';

/** One other member's sound: voice, and what their shared screen plays. */
@View({ className: 'conference-participant-audio' })
export class ConferenceParticipantAudioView extends BaseView<ConferenceMemberModel, { state: ConferenceStateModel }> {
  initialize(): void {
    this.$el.attr('id', `participant-audio-${this.model.id}`);
  }

  render(): this {
    const audio = this.model.get('participant')?.isStreamingAudio();
    this.$el.html(conferenceParticipantAudioTemplate({ ...this.model.get('userData'), userId: this.model.id, audio }));
    this.setAudioStream(this.elements[0], this.model.get('participant')?.getMediaStream());
    // Has to follow the new markup: a secondary stream that is already there sends no further
    // change event for the new element.
    this.handleSecondaryMediaChange();
    return this;
  }

  @ListenToModel('change:media:secondary')
  handleSecondaryMediaChange(): void {
    const participant = this.model.get('participant');
    if (!participant?.isStreamingSecondaryAudio()) return;
    this.setAudioStream(this.elements[1], participant.getSecondaryMediaStream());
  }

  handleSpeakerChange(): void {
    const muted = !this.options.state.get('speaker');
    for (const element of this.elements) element.muted = muted;
    log.debug(`The participant's ${this.model.id} audio is toggled. Change user role, ${muted}`);
  }

  /** Every element of the call goes to the same device. "default" is the name of the one that an element has anyway. */
  setAudioOutput(deviceId: string): void {
    const sinkId = deviceId === 'default' ? '' : deviceId;
    for (const element of this.elements) {
      // `sinkId` changes only when `setSinkId` has resolved, so until then this compares with the
      // former device.
      if (element.sinkId === sinkId) continue;
      element
        .setSinkId(sinkId)
        .catch((error) => log.error('Switching the audio output device to the new audio device failed', error));
    }
  }

  remove(): this {
    log.debug(`The participant's ${this.model.id} audio is removed`);
    for (const element of this.elements) element.mediaStream = null;
    return super.remove();
  }

  /**
   * Looked up at each use, because a render replaces the elements.
   */
  private get elements(): HTMLAudioElement[] {
    return [...this.el.querySelectorAll('audio')];
  }

  private setAudioStream(element: HTMLAudioElement | undefined, stream: VeskoMediaStream | null | undefined): void {
    if (!element) return;
    element.mediaStream = stream ?? null;
    // A new element knows nothing of the speaker, and `handleSpeakerChange` reaches only those
    // that exist when it runs.
    element.muted = !this.options.state.get('speaker');
    log.debug(`The participant's ${this.model.id} audio is toggled: ${element.muted}`);
  }
}
