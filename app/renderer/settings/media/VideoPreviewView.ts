import Backbone from 'backbone';
import { callManager, type VeskoMediaStream } from '../../call-engine';
import { ConferencePanelView } from '../../calls';
import { BaseView, View } from '../../components/view';
import { channel } from '../../core/bus';
import { ListenToModel } from '../../core/mvc';
import { settingsTexts } from '../settingsTexts';
import template from './VideoPreviewView.hbs';

interface PreviewAttributes {
  stream?: VeskoMediaStream;
  /** The first picture behind a new effect can take seconds. */
  isStarting?: boolean;
}

export class VideoPreviewModel extends Backbone.Model<PreviewAttributes> {}

/** The camera's picture, as a mirror shows it, with the tools of a running call. */
@View({ className: 'settings-list__preview' })
export class VideoPreviewView extends BaseView<VideoPreviewModel> {
  initialize(): void {
    // Also for a call that ends while it still rings.
    this.listenTo(channel('call-radio'), 'change', this.renderCallTools);
  }

  render(): this {
    this.$el.html(template({ label: settingsTexts().t('camera') }));
    this.connectStream();
    this.renderCallTools();
    return this;
  }

  get videoElement(): HTMLVideoElement | null {
    return this.el.querySelector('video');
  }

  @ListenToModel('change:stream')
  connectStream(): void {
    const stream = this.model.get('stream') ?? null;
    const video = this.videoElement;
    if (!video) return;
    video.mediaStream = stream;
    video.dataset.state = stream ? 'play' : 'stop';
  }

  @ListenToModel('change:isStarting')
  showStarting(): void {
    this.$el.toggleClass('settings-list__preview--starting', Boolean(this.model.get('isStarting')));
  }

  remove(options?: unknown): this {
    if (this.videoElement) this.videoElement.mediaStream = null;
    return super.remove(options);
  }

  private renderCallTools(): void {
    this.removeSubview('conference-panel');
    const { isCalling, conference, conferenceState } = callManager;
    if (!isCalling || !conference || !this.videoElement) return;
    const panel = new ConferencePanelView({ model: conferenceState, conference });
    this.registerSubview('conference-panel', panel);
    // A placeholder in the template would serve the first call only.
    this.$el.append(panel.render().el);
  }
}
