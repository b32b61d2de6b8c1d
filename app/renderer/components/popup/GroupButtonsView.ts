/*
 * Draws a cancel and an action button and passes their clicks to `onCancel` and `onSubmit`, which
 * decide what happens next. Whether the action is disabled is kept in `disabled`, outside the
 * markup, so that `render` can apply it to new buttons.
 */
import clsx from 'clsx';
import { Event } from '../../core/mvc';
import { BaseView, View } from '../view';
import template from './GroupButtonsView.hbs';
import { setButtonDisabled } from './setButtonDisabled';
import './popup.css';

interface GroupButtonsOptions {
  classes?: { group?: string };
  text: { close: string; submit: string };
  action?: string;
  disabled?: boolean | null;
  onSubmit?: () => void;
  onCancel?: () => void;
}

/** A popup's pair of buttons: cancel and the action. */
@View({
  // A function, because the group class comes from the options of each instance; clsx drops it
  // when it is missing.
  className(this: GroupButtonsView) {
    return clsx('buttons-group', this.options.classes?.group);
  },
})
export class GroupButtonsView extends BaseView<undefined, GroupButtonsOptions> {
  declare disabled: boolean;

  initialize(): void {
    this.disabled = this.options.disabled ?? false;
  }

  @Event('click .js-close')
  handleClose(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    this.options.onCancel?.();
  }

  @Event('click .js-action')
  handleSubmit(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    this.options.onSubmit?.();
  }

  toggleDisableProp(state?: boolean): void {
    // Anything but a boolean flips the state: a call without an argument turns true into false.
    this.disabled = typeof state === 'boolean' ? state : !this.disabled;
    setButtonDisabled(this.$('.js-action'), this.disabled);
  }

  render(): this {
    const { text, action } = this.options;
    this.$el.html(template({ text, action }));
    // The current value is passed on purpose, as a call without one would flip it.
    this.toggleDisableProp(this.disabled);
    return this;
  }
}
