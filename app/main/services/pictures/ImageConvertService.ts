import type { ConfigService } from '../../shell/config/ConfigService';
import { inject, injectable, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import { loadSvgRenderer, type SvgRenderer } from './loadSvgRenderer';

/** Loads the renderer and its fonts for the first picture. A load that failed is tried again for the next. */
@injectable()
export class ImageConvertService {
  isInitialized = false;
  private renderer?: Promise<SvgRenderer>;

  constructor(@inject(TYPES.ConfigService) private readonly config: ConfigService) {}

  @loggable
  async initialize(): Promise<SvgRenderer> {
    this.renderer ??= loadSvgRenderer(this.config.applicationPath);
    try {
      const render = await this.renderer;
      this.isInitialized = true;
      return render;
    } catch (error) {
      this.renderer = undefined;
      throw error;
    }
  }

  @loggable
  async convertSvgStringToPng(svg: string): Promise<Uint8Array> {
    return (await this.initialize())(svg);
  }
}
