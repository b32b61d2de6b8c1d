/*
 * Draws one phone of a contact with its call button and starts the call on a click. The row is
 * drawn anew on changes of the call radio, so the button follows whether a call is going on.
 */
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { channel } from '../../core/bus';
import { USER_TYPES } from '../../core/consts';
import { Event } from '../../core/mvc';
import { getCallManager } from '../../records/calls';
import template from './ContactDetailsPhoneView.hbs';
import { callPhoneNumber, isDialable } from './callPhoneNumber';

/**
 * Handed to the template alone; the number that is dialled is not cut to it.
 */
const MAX_NUMBER_LENGTH = 25;

@View({ className: 'popup__message popup__message--phone' })
export class ContactDetailsPhoneView extends BaseView<undefined, { item: { number: string; description: string } }> {
  initialize(): void {
    this.listenTo(channel('call-radio'), 'change', this.render);
  }

  render(): this {
    const { item } = this.options;
    const mayCall = loginUserManager.getUserType() === USER_TYPES.DEFAULT;
    this.$el.html(
      template({
        ...item,
        maxNumberLength: MAX_NUMBER_LENGTH,
        isCityNumber: isDialable(item.number),
        canCall: mayCall && appStateManager.hasTelephony(),
        isBusy: getCallManager().isCalling,
      }),
    );
    return this;
  }

  @Event('click .js-phone-call')
  handlePhoneCall(): void {
    // Just the digits are dialled: '+7 (912) 345-67-89' goes out as 79123456789.
    callPhoneNumber(this.options.item.number);
  }
}
