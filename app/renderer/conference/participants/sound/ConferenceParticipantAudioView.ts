/*
 * Plays one member through at most two audio elements, kept by name: the voice from the first
 * render on, the shared sound once there is some. An element is made when its name is first played
 * and then reused with a new stream. The speaker state and the wanted output apply to both, and a
 * new element takes them over when it is made.
 */
import type { ConferenceMemberModel, ConferenceStateModel, VeskoMediaStream } from '../../../call-engine';
import { BaseView, View } from '../../../components/view';
import { log } from '../../../core/logging';
import { ListenToModel } from '../../../core/mvc';

/** One other member's sound: the voice, and what a shared screen plays. */
@View({ className: 'conference-participant-audio' })
export class ConferenceParticipantAudioView extends BaseView<ConferenceMemberModel, { state: ConferenceStateModel }> {
  declare private elements: Map<string, HTMLAudioElement>;
  /**
   * The output that is wanted, which an element may not have reached yet because switching is
   * asynchronous.
   */
  declare private sinkId: string;

  initialize(): void {
    this.elements = new Map();
    this.sinkId = '';
    this.$el.attr('id', `participant-audio-${this.model.id}`);
  }

  render(): this {
    // The voice element is made even if there is no stream yet; it then holds null.
    this.play('audio', this.model.get('participant')?.getMediaStream());
    this.handleSecondaryMediaChange();
    return this;
  }

  /** Few people ever share a sound, and every element costs something when two hundred join. */
  @ListenToModel('change:media:secondary')
  handleSecondaryMediaChange(): void {
    const participant = this.model.get('participant');
    if (participant?.isStreamingSecondaryAudio()) this.play('audio-secondary', participant.getSecondaryMediaStream());
  }

  handleSpeakerChange(): void {
    const muted = !this.options.state.get('speaker');
    // Elements made after this call are not missed, since play reads the speaker state again.
    for (const element of this.elements.values()) element.muted = muted;
    log.debug(`The participant's ${this.model.id} audio is toggled. Change user role, ${muted}`);
  }

  setAudioOutput(deviceId: string): void {
    // An element names the system's device by nothing.
    this.sinkId = deviceId === 'default' ? '' : deviceId;
    for (const element of this.elements.values()) void this.switchOutput(element);
  }

  remove(): this {
    log.debug(`The participant's ${this.model.id} audio is removed`);
    for (const element of this.elements.values()) element.mediaStream = null;
    return super.remove();
  }

  private play(name: string, stream: VeskoMediaStream | null | undefined): void {
    const element = this.elements.get(name) ?? this.addElement(name);
    element.mediaStream = stream ?? null;
    element.muted = !this.options.state.get('speaker');
    log.debug(`The participant's ${this.model.id} audio is toggled: ${element.muted}`);
  }

  private addElement(name: string): HTMLAudioElement {
    const element = Object.assign(document.createElement('audio'), { id: `${this.model.id}-${name}`, autoplay: true });
    this.elements.set(name, element);
    this.el.append(element);
    // A new element starts on the system's device, so it has to be switched if another one has
    // been chosen meanwhile.
    void this.switchOutput(element);
    return element;
  }

  /** A headset may be back before the element has left it: what is asked for during a switch follows it. */
  private async switchOutput(element: HTMLAudioElement): Promise<void> {
    // Copied before the wait, so that the end of the method can tell whether the wish has changed
    // since.
    const { sinkId } = this;
    if (element.sinkId === sinkId) return;
    try {
      await element.setSinkId(sinkId);
    } catch (error) {
      log.error('Switching the audio output device to the new audio device failed', error);
    }
    // Say the element is on A, B is asked for, and then A again before the switch ends. The call
    // for A returns early, as the element still reports A. When B is reached, this line sees that
    // B is not wanted and goes back to A. After a failure it tries again only if the wish has
    // changed, so a broken device causes no endless loop.
    if (sinkId !== this.sinkId) await this.switchOutput(element);
  }
}
