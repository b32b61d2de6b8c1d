import type Backbone from 'backbone';
import { BaseView, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import './service.css';

/** Stands behind the last message that the user had read. */
@View({ className: 'message message--new-message' })
export class NewMessagesDividerView extends BaseView<Backbone.Model | undefined> {
  render(): this {
    this.$el.text(localizationManager.get('new-messages'));
    return this;
  }
}
