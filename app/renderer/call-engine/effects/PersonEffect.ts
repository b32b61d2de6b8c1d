/*
 * Cuts the person out of the camera's frames by a mask and leaves the area behind to the subclass.
 * `init` must run first, since it starts the segmentation and sizes the layers by the video. A
 * frame is copied from the video, shrunk into the input canvas and segmented; the mask returns
 * through that same canvas into the output.
 */
import { AbstractEffect, type EffectContext } from './AbstractEffect';
import { clear, type DrawingLayer, drawOver } from './drawing';
import { TFLiteVirtualBackground, TFLiteVirtualBackgroundModel } from './TFLiteVirtualBackground';

/** Draws something else behind the person. Before the first mask, nothing is drawn at all. */
export abstract class PersonEffect extends AbstractEffect {
  protected segmentation: TFLiteVirtualBackground | null = null;
  private readonly layers: DrawingLayer[] = [];
  private frame!: DrawingLayer;

  override init(context: EffectContext): void {
    super.init(context);
    this.segmentation = new TFLiteVirtualBackground(TFLiteVirtualBackgroundModel.selfie_segmentation_landscape);
    this.frame = this.addLayer();
  }

  override async destroy(): Promise<void> {
    await this.segmentation?.dispose();
    this.segmentation = null;
    // `splice` empties the list, so a second call removes nothing twice.
    for (const layer of this.layers.splice(0)) this.removeCanvas(layer);
  }

  /** The output holds the cut-out person already. */
  protected abstract drawBehind(output: DrawingLayer, frame: CanvasImageSource, mask: CanvasImageSource): void;

  /** In the camera's size, or in that part of it. It goes with the effect. */
  protected addLayer(scale = 1): DrawingLayer {
    const { width, height } = this.videoDimension;
    const layer = this.createCanvas(Math.ceil(width * scale), Math.ceil(height * scale));
    this.layers.push(layer);
    return layer;
  }

  protected async drawFrame(): Promise<void> {
    const { segmentation } = this;
    const { input, output, video } = this.context;
    if (!segmentation) throw new Error('The effect has no segmentation');
    const { processSize, strict } = segmentation.modelParameters.parameters;

    drawOver(this.frame, video);
    Object.assign(input.canvas, processSize);
    drawOver(input, this.frame.canvas);
    const picture = input.context.getImageData(0, 0, processSize.width, processSize.height);
    const mask = await segmentation.createSegmentationMask(picture);
    // `stop` may have come during the wait; the output stays untouched then.
    if (this.isStopped) return;

    // The video has moved on since the mask was asked for: strict parameters keep the older copy
    // that fits the mask, others take the newest picture.
    if (!strict) drawOver(this.frame, video);
    input.context.putImageData(mask, 0, 0);
    clear(output);
    drawOver(output, input.canvas);
    // 'source-in' keeps the frame only as far as the mask below it is opaque, so the mask has to
    // be drawn first.
    drawOver(output, this.frame.canvas, 'source-in');
    this.drawBehind(output, this.frame.canvas, input.canvas);
  }
}
