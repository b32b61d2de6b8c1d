import { ProgressBarState, Window } from '../../../shared/records';
import { type HostServices, inject, injectable, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import type { ProgressWebContentsEmitter } from './ProgressWebContentsEmitter';

const FULL_BAR_MS = 300;
const WINDOWS_WITH_PROGRESS = [Window.Main];

/** The one progress value of the application, in the task bar and in the title bar. The last value wins. */
@injectable()
export class ProgressService {
  private state: number = ProgressBarState.disabled;

  constructor(
    @inject(TYPES.WindowManagementService) private readonly windows: HostServices['WindowManagementService'],
    @inject(TYPES.ProgressWebContentsEmitter) private readonly emitter: ProgressWebContentsEmitter,
  ) {}

  getState(): number {
    return this.state;
  }

  /** A percentage. A full bar goes away by itself. */
  @loggable
  setState(value: number): void {
    this.state = Math.min(value, ProgressBarState.finished);
    this.updateProgressBars();
    if (value >= ProgressBarState.finished) setTimeout(() => this.setState(ProgressBarState.disabled), FULL_BAR_MS);
  }

  @loggable
  updateProgressBars(): void {
    for (const token of WINDOWS_WITH_PROGRESS) {
      const window = this.windows.getWindow(token);
      if (!window) continue;
      window.setProgress(this.state === ProgressBarState.disabled ? null : this.state / ProgressBarState.finished);
      this.emitter.progress(window.contents, this.state);
    }
  }
}
