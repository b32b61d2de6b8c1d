/*
 * Lets the user ask for an extension number for the room or give it up, and shows, copies or
 * shares the assigned one. The switch and the remove button only write extensionNumber to the
 * model. Its change event then brings the number, the block around it and the switch into line, so
 * a change from elsewhere in the modal shows as well.
 */
import type { SwitchComponent } from '../../components/controls/switch';
import { View } from '../../components/view';
import { STATE_SETTING } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event, ListenToModel } from '../../core/mvc';
import { StepView } from '../StepView';
import lineTemplate from './accessLine.hbs';
import { copyText } from './copyText';
import template from './GroupExtNumberView.hbs';
import { showInvitation } from './InvitationDialogView';
import { assignedNumber } from './invitation';
import { showAccessValue } from './showAccessValue';
import { areExtNumbersAvailable } from './telephony';

const LINE = {
  labelKey: 'extension-number',
  copyKey: 'extension-number-context-menu-item-copy',
  removeKey: 'extension-number-context-menu-item-remove',
};

/** Asks for an extension number or gives it up. Empty on a server without telephony. */
@View({ className: 'group-settings__item-wrapper group-settings__item-wrapper--flex-column' })
export class GroupExtNumberView extends StepView {
  render(): this {
    // Leaves the element empty, with no switch for the later handlers to find.
    if (!areExtNumbersAvailable()) return this;
    const number = this.model.get('extensionNumber');
    this.$el.html(template({ isCreate: this.options.isCreate, line: lineTemplate(LINE) }));
    // The switch stores a wish, not a number: on becomes 1 and off becomes 0.
    this.placeSwitch('switch', localizationManager.get('extension-number'), number, (isOn) =>
      this.model.set({ extensionNumber: Number(isOn) }),
    );
    // Set without animation for the first display; later changes slide.
    this.$('.js-number-block').toggle(Boolean(number));
    this.showNumber();
    return this;
  }

  @Event('click .js-remove-value')
  deleteExtNumber(): void {
    // The view is not touched here: onExtNumberChange closes the block and turns the switch.
    this.model.set({ extensionNumber: STATE_SETTING.DISABLED });
  }

  @Event('click .js-copy-value')
  copyExtNumber({ currentTarget }: JQuery.TriggeredEvent): void {
    // Without an assigned number an empty string is passed on.
    copyText(assignedNumber(this.model.attributes) ?? '', currentTarget, 'copy-extension-number');
  }

  @Event('click .js-copy-invitation')
  showInvitation(): void {
    showInvitation(this.model.attributes);
  }

  @ListenToModel('change:extensionNumber')
  onExtNumberChange(): void {
    const isWanted = Boolean(this.model.get('extensionNumber'));
    // When the number is given up, its text stays as it was while the block slides shut.
    if (isWanted) this.showNumber();
    this.slide('.js-number-block', isWanted);
    // Needed when the change came from the remove button and not from the switch. Without
    // telephony there is no switch, hence the optional call.
    this.getSubview<SwitchComponent>('switch')?.setCheck(isWanted);
  }

  private showNumber(): void {
    // Passed along with the number, since a room may have asked for one and not have it yet.
    const promise = localizationManager.get('group-edit-ext-number-message');
    showAccessValue(this.$el, assignedNumber(this.model.attributes), promise);
  }
}
