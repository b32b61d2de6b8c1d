import type { ConferenceStateModel } from '../../call-engine';
import { KEY_CODES } from '../../core/consts';

const HOLD_MS = 500;
const TEXT_FIELD = 'textarea, input:not([type="checkbox"], [type="radio"], [type="range"], [type="button"])';

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches(TEXT_FIELD));

/** While Space is held on the full page, the user can be heard. */
export class PushToTalk {
  private timer?: number;
  /** The key that is down has let the user speak, though a moderator may have ended that since. */
  private hasTalked = false;
  private listening?: AbortController;

  constructor(
    private readonly state: ConferenceStateModel,
    private readonly isMicrophoneUsagesDisabled: () => boolean,
  ) {}

  startKeyDownListening(): void {
    this.stopKeyDownListening();
    this.listening = new AbortController();
    const { signal } = this.listening;
    document.addEventListener('keydown', (event) => this.handleKeyDown(event), { signal });
    document.addEventListener('keyup', (event) => this.handleKeyUp(event), { signal });
    // Another window may take the focus while this one stays in sight.
    window.addEventListener('blur', () => this.handleWindowLostFocus(), { signal });
  }

  stopKeyDownListening(): void {
    this.clearMicrophoneTimeout();
    this.listening?.abort();
  }

  handleWindowLostFocus(): void {
    this.state.set(this.disableTemporaryMicrophone());
  }

  /** Ends the talking. Answers what that changes in the state, so that it can be part of a larger change. */
  disableTemporaryMicrophone(): { microphone?: false; tempMicrophoneEnabled?: false } {
    this.clearMicrophoneTimeout();
    return this.isTalking ? { microphone: false, tempMicrophoneEnabled: false } : {};
  }

  private get isTalking(): boolean {
    return Boolean(this.state.get('microphone') && this.state.get('tempMicrophoneEnabled'));
  }

  private handleKeyDown(event: KeyboardEvent): void {
    const { state } = this;
    if (event.keyCode !== KEY_CODES.SPACE) return;
    if (isTextField(event.target) || !state.get('fullScreen') || this.isMicrophoneUsagesDisabled()) return;
    // A held key repeats itself, also after a moderator has muted the user: only a new press counts.
    if (event.repeat) return;
    this.hasTalked = false;
    this.clearMicrophoneTimeout();
    if (state.get('microphone')) return;
    this.timer = window.setTimeout(() => {
      this.timer = undefined;
      if (state.get('microphone') || this.isMicrophoneUsagesDisabled()) return;
      this.hasTalked = true;
      state.set({ microphone: true, tempMicrophoneEnabled: true });
    }, HOLD_MS);
  }

  private handleKeyUp(event: KeyboardEvent): void {
    if (event.keyCode !== KEY_CODES.SPACE) return;
    // The microphone's button may have the focus: letting go of the key must not press it.
    if (this.hasTalked) event.preventDefault();
    this.hasTalked = false;
    this.state.set(this.disableTemporaryMicrophone());
  }

  private clearMicrophoneTimeout(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
