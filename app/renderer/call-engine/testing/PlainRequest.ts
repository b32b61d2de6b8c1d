import Backbone from 'backbone';
import type { ConferenceModel } from '..';

/** Stands for the panel or window of a call that rings: it does what its buttons would do. */
export class PlainRequest extends Backbone.View<ConferenceModel> {
  isRendered = false;
  private isAnswered = false;
  declare private options: { onClose(): void };

  constructor(options: { model: ConferenceModel; onClose(): void }) {
    super(options);
    this.options = options;
    this.listenTo(options.model, 'answered', () => {
      this.isAnswered = true;
    });
  }

  override render(): this {
    this.isRendered = true;
    return this;
  }

  startIncomingAudioCall(): void {
    this.model.answer();
    this.trigger('answer');
  }

  close(): void {
    if (!this.isAnswered) {
      if (this.model.isIncoming()) this.model.reject();
      else this.model.cancel();
    }
    this.options.onClose();
    this.remove();
  }

  override remove(): this {
    this.isRendered = false;
    this.trigger('remove', this);
    return super.remove();
  }
}
