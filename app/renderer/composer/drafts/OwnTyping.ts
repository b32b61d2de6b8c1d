import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { TYPING_STATE, TYPING_TIMEOUT } from '../../core/consts';

/** Tells the others once that a burst of typing has begun, and once that it has ended. */
export class OwnTyping {
  private timer?: number;

  constructor(private readonly roomID: string) {}

  handleTypingOn(): void {
    if (this.timer === undefined) this.emit(TYPING_STATE.ON);
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => this.handleTypingOff(), TYPING_TIMEOUT * 1000);
  }

  handleTypingOff(): void {
    if (this.timer === undefined) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.emit(TYPING_STATE.OFF);
  }

  private emit(type: number): void {
    socketIOManager.emit('sendtyping', { roomID: this.roomID, userID: loginUserManager.getUserId(), type });
  }
}
