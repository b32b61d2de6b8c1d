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

/** The later claim lies on top, also of two that share a name. */
function restack({ claimants, push }: (typeof KEYS)[keyof typeof KEYS]): void {
  for (const { name, isWaiting } of claimants) if (isWaiting) push(name);
}

/**
 * Puts a name on the Escape or Enter stack. A stack holds each name once, but views share names
 * (an alert over a confirmation), so a name stays for as long as any of them waits for the key. Only the latest of
 * them hears it: Enter on an alert must not confirm the deletion beneath it, nor Escape throw away a form.
 */
export function claimKey(key: keyof typeof KEYS, name: string, onPress: (event: KeyboardEvent) => void): KeyClaim {
  const stack = KEYS[key];
  const { claimants, push, drop } = stack;
  const claimant = { name, isWaiting: true };

  function handlePress(event: KeyboardEvent): void {
    if (claimants.findLast((other) => other.name === name && other.isWaiting) !== claimant) return;
    claimant.isWaiting = false;
    restack(stack);
    onPress(event);
  }

  claimants.push(claimant);
  push(name);
  channel('app-channel').on(`${key}.${name}`, handlePress);

  return {
    renew() {
      if (!claimants.includes(claimant)) return;
      claimant.isWaiting = true;
      restack(stack);
    },
    release() {
      if (!claimants.includes(claimant)) return;
      claimants.splice(claimants.indexOf(claimant), 1);
      channel('app-channel').off(`${key}.${name}`, handlePress);
      drop(name);
      restack(stack);
    },
  };
}

/** Something that has opened over the page, or beside it, waits for the key. */
export const isKeyClaimed = (key: keyof typeof KEYS) => KEYS[key].claimants.some(({ isWaiting }) => isWaiting);

/** For the page's own ground, which may be laid anew under an open dialog: Escape must reach the dialog first. */
export function layUnderEscapeClaims(name: string): void {
  KEYS.escape.push(name);
  restack(KEYS.escape);
}
