import { appStateManager } from '../app-state';
import { pageAddress } from '../navigation';

/** The reload that the page wishes for by itself. It waits for everybody who would lose something by it. */
class PageReload {
  private readonly holds = new Set<object>();
  private isWanted = false;

  /** Answers the way to let go. */
  hold(): () => void {
    const hold = {};
    this.holds.add(hold);
    return () => {
      // A turn later: whoever lets go may be handing over, as the composer does to an upload.
      if (this.holds.delete(hold) && this.isWanted) setTimeout(() => this.reloadIfFree());
    };
  }

  request(): void {
    this.isWanted = true;
    this.reloadIfFree();
  }

  cancel(): void {
    this.isWanted = false;
  }

  private reloadIfFree(): void {
    if (!this.isWanted || this.holds.size > 0) return;
    this.isWanted = false;
    appStateManager.keepCurrentChat();
    pageAddress.reload();
  }
}

export const pageReload = new PageReload();
