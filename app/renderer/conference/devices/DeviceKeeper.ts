import { log } from '../../core/logging';

export interface KeptDevice {
  acquire(): Promise<unknown>;
  release(): unknown;
}

/** A device with its set-up, as it is chosen now. */
export interface ChosenDevice {
  /** The same key means: nothing about the device has to change. */
  key: string;
  /** Runs while the device is released. */
  setUp(): KeptDevice;
}

interface DeviceOrders {
  /** Asked before every step, so that the last word counts, however many were said meanwhile. */
  isWanted(): boolean;
  findChoice(): Promise<ChosenDevice | undefined>;
  /** The device has been acquired or released, or could not be had. */
  onChange(): void;
  /** The device is wanted and cannot be had. Afterwards it must not be wanted any more. */
  onFailure(): void;
}

/**
 * Brings one device to the state that is wanted, one step at a time, and looks again after each. Everybody who changes
 * what is wanted (a click, a setting, a permission, a role, a moderator, the end of the call) only calls `update`.
 */
export class DeviceKeeper {
  private device?: KeptDevice;
  private key?: string;
  private isHeld = false;
  private mustLookUp = true;
  private isWorking = false;
  private work = Promise.resolve();

  constructor(private readonly orders: DeviceOrders) {}

  get isInUse(): boolean {
    return this.isHeld;
  }

  /** Sets the chosen device up without acquiring it. Answers whether there is one. */
  async prepare(): Promise<boolean> {
    await this.lookUp();
    // One that is plugged in later is found by the next wish.
    this.mustLookUp = !this.device;
    return this.device !== undefined;
  }

  /** Resolves when the device is as it is wanted. */
  update(): Promise<void> {
    if (!this.isWorking) {
      this.isWorking = true;
      this.work = this.run();
    }
    return this.work;
  }

  /** Another device, or another set-up of it, may have been chosen. */
  updateChoice(): Promise<void> {
    this.mustLookUp = true;
    return this.update();
  }

  /** The device was unplugged, or its capture ended by the system. */
  handleLoss(): Promise<void> {
    this.isHeld = false;
    this.device = undefined;
    this.key = undefined;
    this.orders.onChange();
    return this.updateChoice();
  }

  private async run(): Promise<void> {
    for (let step = this.nextStep(); step; step = this.nextStep()) await step();
    // In the same turn in which no step was left: a wish that comes later starts a new run.
    this.isWorking = false;
  }

  private nextStep(): (() => Promise<void>) | undefined {
    const isWanted = this.orders.isWanted();
    if (this.isHeld && !isWanted) return () => this.release();
    if (!isWanted) return undefined;
    if (this.mustLookUp) return () => this.lookUp().catch((error) => log.error('The devices cannot be listed', error));
    return this.isHeld ? undefined : () => this.acquire();
  }

  private async lookUp(): Promise<void> {
    this.mustLookUp = false;
    const choice = await this.orders.findChoice();
    if (!choice || choice.key === this.key) return;
    if (this.isHeld) await this.release();
    this.device = choice.setUp();
    this.key = choice.key;
  }

  private async acquire(): Promise<void> {
    try {
      if (!this.device) throw new Error('There is no such device');
      await this.device.acquire();
      this.isHeld = true;
    } catch (error) {
      log.warn('A device cannot be used in the call:', error);
      this.mustLookUp = true;
      this.orders.onFailure();
    }
    this.orders.onChange();
  }

  private async release(): Promise<void> {
    this.isHeld = false;
    try {
      await this.device?.release();
    } catch (error) {
      log.warn('A device was not released cleanly:', error);
    }
    this.orders.onChange();
  }
}
