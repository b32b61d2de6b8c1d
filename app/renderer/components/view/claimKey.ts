import { appStateManager } from '../../core/app-state';
import { channel } from '../../core/bus';

export interface KeyClaim {
  /** A key press uses the claim up; this makes it hear the key again. */
  renew(): void;
  release(): void;
}

interface Claimant {
  name: string;
  isWaiting: boolean;
}

/** For each key, its stack in the app state and the living views behind the names, in the order of opening. */
const KEYS = {
  escape: {
    claimants: [] as Claimant[],
    push: (name: string) => appStateManager.addEscapedEvent(name),
    drop: (name: string) => appStateManager.removeEscapedEvent(name),
  },
  enter: {
    claimants: [] as Claimant[],
    push: (name: string) => appStateManager.addEnterSubmittedEvent(name),
    drop: (name: string) => appStateManager.removeEnterSubmittedEvent(name),
  },
};

/**
 * Puts a name on the Escape or Enter stack. A stack holds each name once, but views share names
 * (an alert over a confirmation), so a name stays for as long as any of them waits for the key.
 */
export function claimKey(key: keyof typeof KEYS, name: string, onPress: (event: KeyboardEvent) => void): KeyClaim {
  const { claimants, push, drop } = KEYS[key];
  const claimant = { name, isWaiting: true };

  function handlePress(event: KeyboardEvent): void {
    // Enter on an alert must not confirm the deletion that waits beneath it.
    if (key === 'enter' && claimants.findLast((other) => other.name === name) !== claimant) return;
    claimant.isWaiting = false;
    onPress(event);
  }

  function putNameBack(): void {
    const waiting = claimants.filter((other) => other.isWaiting);
    const owner = waiting.findLastIndex((other) => other.name === name);
    // Whatever opened after the name's owner goes on top of it again.
    if (owner >= 0) for (const other of waiting.slice(owner)) push(other.name);
  }

  claimants.push(claimant);
  push(name);
  channel('app-channel').on(`${key}.${name}`, handlePress);

  return {
    renew() {
      claimant.isWaiting = true;
      putNameBack();
    },
    release() {
      if (!claimants.includes(claimant)) return;
      claimants.splice(claimants.indexOf(claimant), 1);
      channel('app-channel').off(`${key}.${name}`, handlePress);
      drop(name);
      putNameBack();
    },
  };
}

/** For the page's own ground, which may be laid anew under an open dialog: Escape must reach the dialog first. */
export function layUnderEscapeClaims(name: string): void {
  const { claimants, push } = KEYS.escape;
  push(name);
  for (const claimant of claimants) if (claimant.isWaiting) push(claimant.name);
}
