import { addToast, removeToast } from '../../components/kit/toasts';
import { localizationManager } from '../../core/i18n';

/** A call that opens sooner needs no sign, and the panel of a dialled one has slid away by then. */
const PATIENCE_MS = 500;

/** Tells that a call is being joined while neither its request nor its window shows. Devices and network may take seconds. */
export class ConnectingSign {
  private timer?: ReturnType<typeof setTimeout>;
  private toastId?: string;

  show(): void {
    this.timer ??= setTimeout(() => {
      const children = localizationManager.get('call-connect');
      this.toastId = addToast({ children, isLoading: true, isAutoCloseable: false });
    }, PATIENCE_MS);
  }

  hide(): void {
    clearTimeout(this.timer);
    if (this.toastId) removeToast(this.toastId);
    this.timer = undefined;
    this.toastId = undefined;
  }
}
