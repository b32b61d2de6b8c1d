import { appStateManager } from '../app-state';
import { log } from '../logging';
import { pageAddress } from '../navigation';

/** Whoever has just gone to another window may be back, and writing, before the page has loaded. */
const REST_MS = 60_000;
const LOOK_AGAIN_MS = 3000;

/**
 * The reload that the page wishes for by itself. It waits for everybody who would lose something by it, and while the
 * user writes, searches, or has a dialog or a photo open. The page catches up without it, so there is no hurry.
 */
class PageReload {
  private readonly holds = new Set<{ save?(): void }>();
  private readonly savers = new Set<{ save(): void }>();
  private isWanted = false;
  private leftMs = Number.NEGATIVE_INFINITY;
  /** The last key or press. Of a page that has only just started, the field that took the focus by itself tells nothing. */
  private usedMs = Number.NEGATIVE_INFINITY;
  private lookAgainTimer?: ReturnType<typeof setTimeout>;

  /** Answers the way to stop. */
  followUser(): () => void {
    const following = new AbortController();
    const { signal } = following;
    const noteUse = () => {
      this.usedMs = performance.now();
    };
    for (const name of ['keydown', 'pointerdown']) addEventListener(name, noteUse, { capture: true, signal });
    const noteLeaving = () => {
      this.leftMs = performance.now();
    };
    addEventListener('blur', noteLeaving, { signal });
    return () => {
      following.abort();
      this.usedMs = Number.NEGATIVE_INFINITY;
    };
  }

  /** Answers the way to let go. `save` stores at once what the reload waits for, if that can be: a quit waits for nobody. */
  hold(save?: () => void): () => void {
    const hold = { save };
    this.holds.add(hold);
    return () => {
      // A turn later: whoever lets go may be handing over, as the composer does to an upload.
      if (this.holds.delete(hold) && this.isWanted) setTimeout(() => this.reloadIfFree());
    };
  }

  /** Answers the switch of a hold, for whoever has something to lose at times. */
  createHold(save?: () => void): (isNeeded: boolean) => void {
    let release: (() => void) | undefined;
    return (isNeeded) => {
      if (isNeeded) {
        release ??= this.hold(save);
      } else {
        release?.();
        release = undefined;
      }
    };
  }

  /** For what is being stored, but slowly: `save` is for when the page is left meanwhile. Answers the way to forget it. */
  beSavedBy(save: () => void): () => void {
    const saver = { save };
    this.savers.add(saver);
    return () => void this.savers.delete(saver);
  }

  /** The program quits, the page is reloaded by its key, or the session ends. */
  saveAll(): void {
    for (const { save } of [...this.holds, ...this.savers]) {
      try {
        save?.();
      } catch (error) {
        log.error('Something was not stored before the page was left:', error instanceof Error ? error.name : error);
      }
    }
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
    if (this.isInUse() || isShowingWork()) {
      this.lookAgainTimer = setTimeout(() => this.reloadIfFree(), LOOK_AGAIN_MS);
      return;
    }
    this.isWanted = false;
    // The page lives on until all is stored, and the user may open another chat meanwhile.
    addEventListener('pagehide', () => appStateManager.keepCurrentChat(), { once: true });
    pageAddress.reload();
  }

  /** What is typed while the page loads reaches nobody, and a pause for thought may end at any moment. */
  private isInUse(): boolean {
    // Whoever has just pressed something may be choosing a chat, and about to write there.
    const restMs = performance.now() - this.usedMs;
    if (restMs < LOOK_AGAIN_MS) return true;
    if (restMs === Infinity || !document.activeElement?.closest('input, textarea, [contenteditable]')) return false;
    const isHere = document.hasFocus() && !document.hidden;
    return isHere || performance.now() - this.leftMs < REST_MS;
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
