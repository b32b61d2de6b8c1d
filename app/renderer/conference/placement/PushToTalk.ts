import type { ConferenceStateModel } from '../../call-engine';
import { KEY_CODES } from '../../core/consts';

const HOLD_MS = 500;
const TEXT_FIELD = 'textarea, input:not([type="checkbox"], [type="radio"], [type="range"], [type="button"])';

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches(TEXT_FIELD));

/** While Space is held on the full page, the user can be heard. */
export class PushToTalk {
  private timer?: number;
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

  private handleKeyDown({ keyCode, target }: KeyboardEvent): void {
    const { state } = this;
    if (keyCode !== KEY_CODES.SPACE || this.timer !== undefined || isTextField(target)) return;
    if (state.get('microphone') || !state.get('fullScreen') || this.isMicrophoneUsagesDisabled()) return;
    this.timer = window.setTimeout(() => {
      this.timer = undefined;
      if (!this.isMicrophoneUsagesDisabled()) state.set({ microphone: true, tempMicrophoneEnabled: true });
    }, HOLD_MS);
  }

  private handleKeyUp(event: KeyboardEvent): void {
    if (event.keyCode !== KEY_CODES.SPACE) return;
    // The microphone's button may have the focus: letting go of the key must not press it.
    if (this.isTalking) event.preventDefault();
    this.state.set(this.disableTemporaryMicrophone());
  }

  private clearMicrophoneTimeout(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
