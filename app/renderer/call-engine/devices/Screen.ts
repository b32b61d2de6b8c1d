import { Screen as LibraryScreen } from '../library';

export class Screen extends LibraryScreen {
  /** At any moment. A capture that comes later is stopped on arrival. */
  override release(): void {
    this.letGo();
  }
}
