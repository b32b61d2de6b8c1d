import landscapeModel from '@mediapipe/selfie_segmentation/selfie_segmentation_landscape.tflite?url';
import type { SegmentationAnswer, SegmentationRequest } from './segmentation/messages';
import SegmentationWorker from './segmentation/SegmentationWorker?worker';
import { TFLiteVirtualBackgroundModelParametersBuilder } from './TFLiteVirtualBackgroundModelParametersBuilder';

export const TFLiteVirtualBackgroundModel = { selfie_segmentation_landscape: landscapeModel } as const;

const MODULE_ERROR = 'An error occurred while trying to segment, TFLiteModule error';

interface Waiting {
  resolve(mask: ImageData | undefined): void;
  reject(reason: Error): void;
}

/**
 * Finds the person in a picture. Runtime and model live in a worker: the page needs its time for its user, and ending
 * the worker gives all their memory back.
 */
export class TFLiteVirtualBackground {
  readonly modelParameters = new TFLiteVirtualBackgroundModelParametersBuilder();
  private worker: Worker | null = new SegmentationWorker();
  private readonly waiting: Waiting[] = [];
  private readonly loaded: Promise<unknown>;

  constructor(modelAddress: string) {
    this.worker?.addEventListener('message', ({ data }) => this.settleNext(data));
    this.worker?.addEventListener('error', ({ message }) => this.end(message));
    this.loaded = this.ask({ modelAddress: new URL(modelAddress, document.baseURI).href });
    // Whoever wants a mask hears of it.
    this.loaded.catch(() => {});
  }

  /** The mask has the picture's size, and where the person is, it is opaque. */
  async createSegmentationMask(picture: ImageData): Promise<ImageData> {
    await this.loaded;
    const mask = await this.ask({ picture });
    if (!mask) throw new Error(MODULE_ERROR);
    return mask;
  }

  async dispose(): Promise<void> {
    this.end('disposed');
  }

  private ask(request: SegmentationRequest): Promise<ImageData | undefined> {
    return new Promise((resolve, reject) => {
      if (!this.worker) throw new Error(MODULE_ERROR);
      this.waiting.push({ resolve, reject });
      this.worker.postMessage(request);
    });
  }

  private settleNext({ mask, failure }: SegmentationAnswer): void {
    const next = this.waiting.shift();
    if (failure) next?.reject(new Error(MODULE_ERROR, { cause: failure }));
    else next?.resolve(mask);
  }

  private end(reason: string): void {
    this.worker?.terminate();
    this.worker = null;
    for (const { reject } of this.waiting.splice(0)) reject(new Error(MODULE_ERROR, { cause: reason }));
  }
}
