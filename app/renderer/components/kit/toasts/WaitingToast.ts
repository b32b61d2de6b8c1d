import { addToast, removeToast } from './ToastStore';

/** What ends sooner needs no sign. */
const PATIENCE_MS = 500;

/** Tells what the user is waiting for while nothing else shows it. */
export class WaitingToast {
  private timer?: ReturnType<typeof setTimeout>;
  private toastId?: string;

  /** `onClose` hears the user close it. */
  constructor(
    private readonly text: () => string,
    private readonly onClose?: () => void,
  ) {}

  show(): void {
    this.timer ??= setTimeout(() => {
      const { onClose } = this;
      this.toastId = addToast({ children: this.text(), onClose, isLoading: true, isAutoCloseable: false });
    }, PATIENCE_MS);
  }

  hide(): void {
    clearTimeout(this.timer);
    if (this.toastId) removeToast(this.toastId);
    this.timer = undefined;
    this.toastId = undefined;
  }
}
