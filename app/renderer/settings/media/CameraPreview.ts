import { Camera, EffectFactory, type VeskoMediaStream, VeskoSDK } from '../../call-engine';
import { injector } from '../../core/injector';
import type { EffectRecord } from '../../records/settings';

interface CameraWish {
  deviceId: string;
  effect?: EffectRecord;
}

interface Owner {
  /** The data URL of an uploaded picture, which need not be saved yet. */
  findPicture(id: string): string | undefined;
  onStream(stream: VeskoMediaStream): void;
  /** Without an error the camera works. */
  onOutcome(error?: unknown): void;
}

/** The section's own camera. A new wish ends the one before it at once, however far that has come. */
export class CameraPreview {
  private camera?: Camera;
  private wish?: CameraWish;
  private readonly effects: EffectFactory;

  constructor(private readonly owner: Owner) {
    this.effects = new EffectFactory({ get: (id) => owner.findPicture(id) });
  }

  /** Without a wish the camera is off. */
  show(wish?: CameraWish): void {
    this.wish = wish;
    this.camera?.release();
    if (!wish) return;
    this.fulfil(wish).catch((error) => {
      if (wish === this.wish) this.owner.onOutcome(error);
    });
  }

  private async fulfil(wish: CameraWish): Promise<void> {
    const provider = injector.get('device.provider');
    const device = await provider.getVideoInput(wish.deviceId);
    if (!device || wish !== this.wish) return;

    const { deviceId, groupId, label } = device;
    const choice = { deviceId, groupId, label, effect: wish.effect };
    if (this.camera) {
      this.camera.setDevice(choice);
    } else {
      this.camera = new Camera(provider, this.effects, choice);
      this.owner.onStream(VeskoSDK.createMediaStream(null, this.camera));
    }
    await this.camera.acquire();
    if (wish === this.wish) this.owner.onOutcome();
  }
}
