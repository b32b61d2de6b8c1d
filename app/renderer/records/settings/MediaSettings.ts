/*
 * Holds the chosen devices, the camera effect and the noise suppression. The effects on offer are
 * put together from fixed ones, shipped backgrounds and the user's uploads, which live in the
 * shared resources and not in this model. What is stored leaves out devices that are not a real
 * choice.
 */
import Backbone from 'backbone';
import { injector } from '../../core/injector';
import { Attribute, Inject, Model } from '../../core/mvc';
import { CAMERA_BACKGROUNDS, EffectType } from './enumerations';
import type { Pictures, ResourcesModel } from './ResourcesModel';
import type { EffectRecord, MediaAttributes } from './storedSettings';

const DEVICE_IDS = ['audioInputId', 'audioOutputId', 'videoInputId'] as const;

export function isNoiseSuppressionSupported(): boolean {
  const { isCurrentPlatformDarwin, isCurrentArchTypeArm64 } = injector.get('device.type.provider');
  // False only when both hold, so a Mac with another processor still has it.
  return !(isCurrentPlatformDarwin && isCurrentArchTypeArm64);
}

/** What concerns uploaded pictures is complete only after `fetch` of the resources has ended. */
@Model({
  defaults: (): Required<MediaAttributes> => ({
    audioInputId: null,
    audioOutputId: null,
    videoInputId: null,
    effect: { type: EffectType.Noop },
    RNNoiseSuppression: isNoiseSuppressionSupported(),
  }),
})
export class MediaSettings extends Backbone.Model<MediaAttributes> {
  @Attribute audioInputId!: string | null;
  @Attribute audioOutputId!: string | null;
  @Attribute videoInputId!: string | null;
  @Attribute effect!: EffectRecord;
  @Attribute RNNoiseSuppression!: boolean;
  @Inject('resources.model') private readonly resources!: ResourcesModel;

  override toJSON(): MediaAttributes {
    // A copy, because the deletions below must not touch the live attributes.
    const stored = { ...this.attributes };
    for (const name of DEVICE_IDS) {
      // With 'default', an empty string and 'camera' in the three fields, only 'camera' is stored.
      // The other two are null after the next read.
      if (!stored[name] || stored[name] === 'default') delete stored[name];
    }
    return stored;
  }

  effects(): EffectRecord[] {
    // The fixed entries come first: two plain effects and three shipped backgrounds, so uploads
    // begin at index 5.
    return [
      { type: EffectType.Noop },
      { type: EffectType.Bokeh },
      ...CAMERA_BACKGROUNDS.map((background) => ({ type: EffectType.ChromaKey, background, uploaded: false })),
      ...this.uploadedChromaKeyEffects(),
    ];
  }

  uploadedChromaKeyEffects(): EffectRecord[] {
    const ids = Object.keys(this.listBackgrounds());
    // `uploaded` tells that `background` is a picture id here, where a shipped effect has a path.
    return ids.map((background) => ({ type: EffectType.ChromaKey, background, uploaded: true }));
  }

  backgroundSource(id: string): string | undefined {
    return this.resources.source('backgroundChromaKey', id);
  }

  listBackgrounds(): Pictures {
    return this.resources.backgroundChromaKey.toJSON();
  }

  saveBackgrounds(pictures: Pictures, options?: Backbone.ModelSetOptions): Promise<void> {
    // Replaces the whole map: an id that is left out of `pictures` is erased from the store too.
    return this.resources.replace('backgroundChromaKey', pictures, options);
  }
}
