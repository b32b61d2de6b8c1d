interface SwitchedDevice {
  acquire(): Promise<void>;
  release(): void;
  /** The acquisition that has no track yet. */
  pending(): Promise<void> | null;
}

/**
 * Lets a device be switched on and off at any moment: a release waits for the acquisition before it, an acquisition
 * for the release. So the last call decides, however quickly the calls follow each other.
 */
export class SwitchOrder {
  private isWanted = false;
  private releasing: Promise<void> | null = null;

  constructor(private readonly device: SwitchedDevice) {}

  acquire(): Promise<void> {
    this.isWanted = true;
    if (!this.releasing) return this.device.acquire();
    const captureAnew = async () => {
      if (this.isWanted) await this.acquire();
    };
    return this.releasing.then(captureAnew, captureAnew);
  }

  release(): Promise<void> {
    this.isWanted = false;
    this.releasing ??= this.releaseInTurn().finally(() => {
      this.releasing = null;
    });
    // Whoever switched the device on hears why that failed; to the one who switches it off it may be all the same.
    this.releasing.catch(() => {});
    return this.releasing;
  }

  private async releaseInTurn(): Promise<void> {
    try {
      await this.device.pending();
    } finally {
      this.device.release();
    }
  }
}
