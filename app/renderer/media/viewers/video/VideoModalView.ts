/*
 * Shows one video message in a viewer over the window and starts it playing. The template is
 * filled from the inherited frameData first, and only then is the player mounted, because its
 * container is looked up in that fresh markup. Closing pauses the video before the inherited
 * removal runs.
 */
import { VideoPlayer } from '../../../components/kit/resources';
import { View } from '../../../components/view';
import { localizationManager } from '../../../core/i18n';
import { Event } from '../../../core/mvc';
import { fileAddress, type MessageModel, type MessageRecord } from '../../../records/messages';
import { MediaViewer } from '../frame/MediaViewer';
import { playableType } from './playableType';
import template from './VideoModalView.hbs';

/** One video over the whole window. It asks the server nothing: all that it shows is in the message. */
@View({ className: 'popup-layout', escapeEvent: 'videoGalleryModal' })
export class VideoModalView extends MediaViewer<MessageModel> {
  render(): this {
    const data = this.frameData();
    // A message without a file or metadata still renders: type and poster are then undefined.
    const { metaData } = this.message.file ?? {};
    this.$el.attr('aria-label', localizationManager.get('video')).html(template(data));
    this.addComponentSubview('player', {
      component: VideoPlayer,
      container: this.$('.js-video-place')[0] as HTMLElement,
      props: {
        src: data.downloadUrl,
        type: playableType(metaData?.mimeType),
        poster: metaData?.videoPreviewUri ? fileAddress(metaData.videoPreviewUri) : undefined,
        isAutoPlay: true,
      },
    });
    return this;
  }

  remove(options?: unknown): this {
    // The island goes only with the components' next render.
    this.el.querySelector('video')?.pause();
    return super.remove(options);
  }

  @Event('click .media-view__gallery')
  handleGalleryClick({ target, currentTarget }: JQuery.TriggeredEvent): void {
    // Clicks on the video or the tools bubble up here with another target; only one on the bare
    // gallery area closes the viewer.
    if (target === currentTarget) this.handleCancel();
  }

  protected get messageId(): string {
    return String(this.model.id);
  }

  protected get message(): MessageRecord {
    return this.model.attributes;
  }
}
