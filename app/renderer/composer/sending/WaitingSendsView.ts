/*
 * Shows how many sends still wait in one room, renders again whenever the shared waitingSends
 * reports a change, and on cancel asks it to give them back before the text field is focused.
 */
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { Event } from '../../core/mvc';
import { composerText } from '../composerTexts';
import template from './WaitingSendsView.hbs';
import { waitingSends } from './waitingSends';
import './WaitingSendsView.css';

/** Tells that what was sent has not left yet, and lets the user take it back. */
@View()
export class WaitingSendsView extends BaseView<undefined, { roomID: string }> {
  initialize(): void {
    this.$el.addClass('waiting-sends');
    this.listenTo(waitingSends.events, 'change', this.render);
  }

  render(): this {
    const count = waitingSends.countIn(this.options.roomID);
    // Only an undefined count clears the element; a zero would still be shown.
    this.$el.html(count === undefined ? '' : template({ text: composerText('send-waits', { count }) }));
    return this;
  }

  @Event('click .js-cancel-sending')
  takeBack(): void {
    waitingSends.takeBack(this.options.roomID);
    eventBus.trigger(APP_EVENTS.FOCUS_TEXTAREA);
  }
}
