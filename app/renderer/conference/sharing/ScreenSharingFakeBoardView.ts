import type Backbone from 'backbone';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { Event } from '../../core/mvc';
import template from './screenSharingFakeBoardTemplate.hbs';
import './ScreenSharingFakeBoardView.css';

interface FakeBoardOptions {
  conferenceViewState: Backbone.Model;
  getRenderCondition(): boolean;
}

/** Stands in for the user's own shared screen, which would show itself without end. */
@View({ className: 'screen-sharing-fake-board-holder' })
export class ScreenSharingFakeBoardView extends BaseView<undefined, FakeBoardOptions> {
  declare private isShown?: boolean;

  initialize(): void {
    this.listenTo(this.options.conferenceViewState, 'change', () => {
      if (this.isShown !== this.options.getRenderCondition()) this.render();
    });
  }

  render(): this {
    this.isShown = this.options.getRenderCondition();
    this.$el.html(template({ shouldShowFakeBoard: this.isShown }));
    return this;
  }

  @Event('click .js-stop-screen-sharing')
  stopSharing(event: JQuery.ClickEvent): void {
    event.preventDefault();
    // The tile beneath would take the click for a choice of its participant.
    event.stopPropagation();
    eventBus.trigger(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE, false);
  }
}
