import { holdKeysFor } from '../../components/focus';
import type { LocationMapsView } from './LocationMapsView';

/** A composer's one picker. The map and its library load at the first opening. */
export class LocationPicker {
  private view?: LocationMapsView;
  private isReleased = false;

  constructor(private readonly roomID: string) {}

  open(): Promise<void> {
    return holdKeysFor(this.load());
  }

  release(): void {
    this.isReleased = true;
    this.view?.remove();
  }

  private async load(): Promise<void> {
    const { LocationMapsView } = await import('./LocationMapsView');
    if (this.isReleased) return;
    this.view?.remove();
    this.view = new LocationMapsView({ roomID: this.roomID }).open();
  }
}
