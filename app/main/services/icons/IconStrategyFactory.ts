/*
 * Picks the icon strategy for a platform name and keeps the one instance it creates.
 */
import { injectable } from '../../shell/container';
import { BaseIconStrategy } from './BaseIconStrategy';
import { DarwinIconStrategy } from './DarwinIconStrategy';

/**
 * Windows and Linux take the base behaviour unchanged.
 */
class WindowsIconStrategy extends BaseIconStrategy {}
class LinuxIconStrategy extends BaseIconStrategy {}

const STRATEGIES = new Map<string, new () => BaseIconStrategy>([
  ['win32', WindowsIconStrategy],
  ['linux', LinuxIconStrategy],
  ['darwin', DarwinIconStrategy],
]);

@injectable()
export class IconStrategyFactory {
  private strategy?: BaseIconStrategy;

  /** The first call decides: a process runs on one platform. */
  from(platform: string): BaseIconStrategy {
    // The lookup comes before the stored instance, so an unknown platform throws even after a
    // successful call. Another known platform gets the strategy of the first call.
    const Strategy = STRATEGIES.get(platform);
    if (!Strategy) throw new Error(`Icon strategy class not found for platform: ${platform}`);
    this.strategy ??= new Strategy();
    return this.strategy;
  }
}
