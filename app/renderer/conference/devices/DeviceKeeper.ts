import type { DeviceUse } from '../../call-engine';
import { log } from '../../core/logging';

export interface KeptDevice {
  acquire(): Promise<unknown>;
  /** At any moment: what the device captures ends within the turn, and so does an acquisition that is under way. */
  release(): void;
}

/** A device with its set-up, as it is chosen now. */
export interface ChosenDevice {
  /** The same key means: nothing about the device has to change. */
  key: string;
  /** Runs while the device is released. */
  setUp(): KeptDevice;
}

interface DeviceOrders {
  /** Asked at every step, so that the last word counts, however many were said meanwhile. */
  isWanted(): boolean;
  findChoice(): Promise<ChosenDevice | undefined>;
  onChange(use: DeviceUse): void;
  /**
   * The device is wanted and cannot be had. `isLost` when it has dropped out and there is no other: who goes on wanting one
   * then gets it as soon as `updateChoice` finds it. In all other cases it must not be wanted any more.
   */
  onFailure(error: unknown, isLost: boolean): void;
}

/**
 * Brings one device to the state that is wanted. Everybody who changes what is wanted (a click, a setting, a permission,
 * a role, a moderator, the end of the call) only calls `update`. Switching off waits for nothing; only the way to an open
 * device has steps, and they end where they are as soon as another wish has come.
 */
export class DeviceKeeper {
  private current: DeviceUse = 'off';
  private device?: KeptDevice;
  private key?: string;
  /** Serves all wishes until another device may have been chosen, or this one could not be had. */
  private choice?: Promise<ChosenDevice | undefined>;
  /** Names the steps that are under way. */
  private steps?: symbol;
  /** It has dropped out, and nothing has taken its place since. */
  private isLost = false;

  constructor(private readonly orders: DeviceOrders) {}

  get use(): DeviceUse {
    return this.current;
  }

  /** Looks the device up ahead of the wish. Answers whether there is one. */
  async prepare(): Promise<boolean> {
    return (await this.lookUp()) !== undefined;
  }

  /** A device that is not wanted is off when this returns. */
  update(): void {
    if (!this.orders.isWanted()) this.close();
    else if (this.current === 'off') void this.open();
  }

  /** Another device, or another set-up of it, may have been chosen. One that is open stays so until that is known. */
  updateChoice(): void {
    this.choice = undefined;
    if (this.orders.isWanted()) void this.open();
    else this.close();
  }

  /** The device was unplugged, or its capture ended by the system. */
  handleLoss(): void {
    this.device = undefined;
    this.key = undefined;
    this.become('off');
    this.isLost = true;
    this.updateChoice();
  }

  private async open(): Promise<void> {
    const steps = Symbol('steps');
    this.steps = steps;
    if (this.current === 'off') this.become('opening');
    try {
      const choice = await this.lookUp();
      if (this.steps !== steps) return;
      if (choice && choice.key !== this.key) this.setUp(choice);
      if (this.current === 'on' || this.steps !== steps) return;
      if (!this.device) throw new DOMException('There is no such device', 'NotFoundError');
      await this.device.acquire();
      if (this.steps === steps) this.become('on');
    } catch (error) {
      if (this.steps === steps) this.giveUp(error);
    }
  }

  /** What was found before serves while the devices cannot be listed. */
  private async lookUp(): Promise<ChosenDevice | undefined> {
    this.choice ??= this.orders.findChoice();
    const { choice } = this;
    let found: ChosenDevice | undefined;
    try {
      found = await choice;
    } catch (error) {
      log.error('The devices cannot be listed', error);
      if (!this.device) throw error;
    } finally {
      // One that is plugged in later is found by the next wish.
      if (!found && this.choice === choice) this.choice = undefined;
    }
    return found;
  }

  private setUp(choice: ChosenDevice): void {
    this.release();
    if (this.current === 'on') this.become('opening');
    this.device = choice.setUp();
    this.key = choice.key;
  }

  private giveUp(error: unknown): void {
    log.warn('A device cannot be used in the call:', error);
    this.choice = undefined;
    const isLost = this.isLost && (error as Error | undefined)?.name === 'NotFoundError';
    this.orders.onFailure(error, isLost);
    if (!isLost || !this.orders.isWanted()) this.close();
  }

  private close(): void {
    this.steps = undefined;
    this.isLost = false;
    if (this.current === 'off') return;
    // A list that never comes may come when it is asked for again.
    if (this.current === 'opening') this.choice = undefined;
    this.release();
    this.become('off');
  }

  private release(): void {
    try {
      this.device?.release();
    } catch (error) {
      log.warn('A device was not released cleanly:', error);
    }
  }

  private become(use: DeviceUse): void {
    this.current = use;
    if (use === 'on') this.isLost = false;
    this.orders.onChange(use);
  }
}
