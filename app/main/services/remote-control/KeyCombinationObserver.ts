/** `code` is the Windows virtual-key code; `down` and `up` are the actions that mean pressed and released. */
interface Key {
  code: number;
  down: number;
  up: number;
}

const CTRL: Key = { code: 162, down: 256, up: 257 };
const ALT: Key = { code: 164, down: 260, up: 257 };
const ALT_CTRL: Key = { code: 164, down: 256, up: 257 };
const ENTER: Key = { code: 13, down: 256, up: 257 };

// Both are Ctrl+Alt+Enter: Windows reports Alt as a system key unless Ctrl is held already.
export const PRESSED_CTRL = [CTRL, ALT_CTRL, ENTER];
export const RELEASED_CTRL = [CTRL, ALT, ENTER];

const QUIET_MS = 100;

/** Tells when exactly its keys have been held for a moment. */
export class KeyCombinationObserver {
  /** The last action of each key; one without an entry is up. */
  private readonly keyStates = new Map<string, number>();
  private check?: NodeJS.Timeout;

  constructor(
    private readonly keys: readonly Key[],
    private readonly onCombination: () => void,
  ) {}

  static getMappedKeyName({ code, down, up }: Key): string {
    return `${code}_${down}_${up}`;
  }

  handleKey(code: number, action: number): void {
    const key = this.keys.find((candidate) => candidate.code === code);
    if (key) this.keyStates.set(KeyCombinationObserver.getMappedKeyName(key), action);
    else this.keyStates.clear();
    clearTimeout(this.check);
    this.check = setTimeout(() => this.reportIfHeld(), QUIET_MS);
  }

  reset(): void {
    clearTimeout(this.check);
    this.keyStates.clear();
  }

  private reportIfHeld(): void {
    if (this.keys.some((key) => this.keyStates.get(KeyCombinationObserver.getMappedKeyName(key)) !== key.down)) return;
    this.reset();
    this.onCombination();
  }
}
