import type { Image } from '../../../runtime/api';
import { inject, injectable, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import type { ImageConvertService } from './ImageConvertService';

/** Yields one SVG document. */
export type Picture<Props> = (props: Props) => string;
export type ImageOptions = Pick<Image, 'scaleFactor'>;

@injectable()
export class ImageGenerationService {
  constructor(@inject(TYPES.ImageConvertService) private readonly converter: ImageConvertService) {}

  @loggable({ withArguments: true })
  convertComponentToNativeImage<Props>(picture: Picture<Props>, props: Props, options?: ImageOptions): Promise<Image> {
    return this.convertHtmlToNativeImage(picture(props), options);
  }

  @loggable
  async convertHtmlToNativeImage(markup: string, options?: ImageOptions): Promise<Image> {
    return { png: await this.converter.convertSvgStringToPng(markup), ...options };
  }
}
