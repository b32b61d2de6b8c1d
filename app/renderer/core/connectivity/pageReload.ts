import { appStateManager } from '../app-state';
import { pageAddress } from '../navigation';

/** What is typed while the page loads reaches nobody, so even a long pause for thought must not end in a reload. */
const REST_MS = 60_000;
const LOOK_AGAIN_MS = 3000;

/**
 * The reload that the page wishes for by itself. It waits for everybody who would lose something by it, and while the
 * user writes, searches, or has a dialog or a photo open. The page catches up without it, so there is no hurry.
 */
class PageReload {
  private readonly holds = new Set<object>();
  private isWanted = false;
  private lastInputMs = Number.NEGATIVE_INFINITY;
  private lookAgainTimer?: ReturnType<typeof setTimeout>;

  /** Answers the way to stop. */
  followInput(): () => void {
    const following = new AbortController();
    const note = () => {
      this.lastInputMs = performance.now();
    };
    for (const name of ['keydown', 'input', 'pointerdown'])
      addEventListener(name, note, { capture: true, signal: following.signal });
    return () => following.abort();
  }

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
    clearTimeout(this.lookAgainTimer);
    if (!this.isWanted || this.holds.size > 0) return;
    if (this.isWriting() || isShowingWork()) {
      this.lookAgainTimer = setTimeout(() => this.reloadIfFree(), LOOK_AGAIN_MS);
      return;
    }
    this.isWanted = false;
    appStateManager.keepCurrentChat();
    pageAddress.reload();
  }

  private isWriting(): boolean {
    const hasRested = document.hidden || performance.now() - this.lastInputMs >= REST_MS;
    return !hasRested && Boolean(document.activeElement?.closest('input, textarea, [contenteditable]'));
  }
}

function isShowingWork(): boolean {
  const dialogs = document.querySelectorAll('[role$="dialog"]');
  const searches = document.querySelectorAll<HTMLInputElement>('[type="search"]');
  // A collapsed panel keeps its search, only out of sight.
  return [...dialogs, ...[...searches].filter(({ value }) => value)].some((element) =>
    element.checkVisibility({ visibilityProperty: true }),
  );
}

export const pageReload = new PageReload();
