import { injector } from '../../core/injector';
import type { MicrophoneMeterModel } from './MicrophoneMeterModel';

/** Lets the meter hear one microphone. Of several wishes the last wins, and a stream that comes too late is closed. */
export class MicrophonePreview {
  private wish?: object;

  constructor(
    private readonly meter: MicrophoneMeterModel,
    /** Without an error the microphone works. */
    private readonly onOutcome: (error?: unknown) => void,
  ) {}

  async listen(deviceId?: string): Promise<void> {
    const wish = {};
    this.wish = wish;
    this.meter.disconnect();
    if (!deviceId) return;
    const [provider, streams] = [injector.get('device.provider'), injector.get('media.stream.service')];
    try {
      const device = await provider.getAudioInput(deviceId);
      if (!device || wish !== this.wish) return;
      const stream = await streams.getAudioStream(device);
      if (wish !== this.wish) return streams.close(stream);
      await this.meter.connectToSource(stream);
      this.onOutcome();
    } catch (error) {
      if (wish === this.wish) this.onOutcome(error);
    }
  }
}
