/*
 * Collects outside phones in a small popup and hands them to the owner in one go. Rows report each
 * change to `followRows`, which adds the next empty row and switches the submit button. Enter and
 * the button lead to the same check, and nothing is handed over while a row with a number has a
 * bad name. Keys and focus are held from creation until `remove`, so each way of closing must go
 * through it.
 */
import $ from 'jquery';
import { takeFocus, trapFocus } from '../../components/focus';
import { GroupButtonsView, mayLoseInput } from '../../components/popup';
import { BaseView, claimKey, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { GroupAddExternalNumberForm } from './GroupAddExternalNumberForm';
import { normalizeNumber, type TypedPhone } from './phoneNumbers';

const MOST_ROWS = 10;
const KEY_NAME = 'groupAddExternalPhones';

interface Options {
  /** From the top of the step. */
  offsetTop: number;
  addExternalPhones(phones: TypedPhone[]): void;
}

/** Up to ten outside phones with their names. While it is open, Enter and Escape are its own. */
@View({ className: 'popup popup--add-number' })
export class GroupAddExternalPhones extends BaseView<undefined, Options> {
  declare private rows: GroupAddExternalNumberForm[];
  declare private $form: JQuery;
  declare private buttons: GroupButtonsView;
  declare private releases: (() => void)[];

  initialize(): void {
    this.rows = [];
    const enter = claimKey('enter', KEY_NAME, (event) => {
      enter.renew();
      // Enter on a button already presses that button. Without this check Enter on the cancel
      // button would add the phones.
      const isOnButton = event.target instanceof Element && event.target.closest('button');
      if (!isOnButton) this.handlePhonesAdd();
    });
    const leaving = claimKey('escape', KEY_NAME, () => {
      leaving.renew();
      void this.putAway();
    });
    this.releases = [enter.release, leaving.release, trapFocus(this.el)];
  }

  render(): this {
    const { offsetTop } = this.options;
    this.$form = $('<div class="add-number-form">');
    this.buttons = new GroupButtonsView({
      text: { close: localizationManager.get('cancel'), submit: localizationManager.get('add') },
      disabled: true,
      onCancel: () => this.remove(),
      onSubmit: () => this.handlePhonesAdd(),
    });
    this.setSubview('buttons', this.buttons);
    this.$el
      .attr({ role: 'dialog', 'aria-label': localizationManager.get('add-number') })
      .css({ top: offsetTop, 'max-height': `calc(100% - ${offsetTop}px)` })
      .append(this.$form, this.buttons.render().el);
    // Makes the first row, so it needs `$form` and `buttons` to be in place.
    this.followRows();
    return this;
  }

  remove(options?: unknown): this {
    // Emptying the array while reading it means that a second `remove` releases nothing twice.
    for (const release of this.releases.splice(0)) release();
    return super.remove(options);
  }

  private async putAway(): Promise<void> {
    // A name without a number counts as input too, although submitting would ignore it.
    const hasInput = this.rows.some(({ number, name }) => number || name);
    if (!hasInput || (await mayLoseInput(this))) this.remove();
  }

  /** Below the last number there is always an empty row, until there are ten. */
  private followRows(): void {
    // With no rows the left side is undefined, which is not '' either, so the first row is made
    // here as well. After a digit in the last row another follows; with ten rows none does.
    if (this.rows.at(-1)?.number !== '' && this.rows.length < MOST_ROWS) this.appendPhoneNumber();
    this.buttons.toggleDisableProp(!this.rows.some(({ number }) => number));
  }

  private appendPhoneNumber(): void {
    // The type is written out because the row's own callbacks refer to it inside its initializer.
    const row: GroupAddExternalNumberForm = new GroupAddExternalNumberForm({
      onNumberChange: () => this.followRows(),
      onRemove: () => this.removeRow(row),
    });
    this.rows.push(row);
    this.setSubview(row.cid, row);
    this.$form.append(row.render().el);
  }

  private removeRow(row: GroupAddExternalNumberForm): void {
    this.rows.splice(this.rows.indexOf(row), 1);
    this.removeSubview(row.cid);
    // Removing the only row, or the empty one at the end, makes a fresh one appear.
    this.followRows();
    // The button that was clicked has gone with its row, so the focus needs a new place inside the
    // popup.
    takeFocus(this.$('.js-phone-number').last()[0]);
  }

  private handlePhonesAdd(): void {
    const filled = this.rows.filter(({ number }) => number);
    // Every filled row is validated, not just up to the first bad one, so all wrong names are
    // marked together.
    const invalid = filled.filter((row) => !row.validate());
    takeFocus(invalid[0]?.$('.js-phone-name')[0]);
    if (filled.length === 0 || invalid.length > 0) return;

    // The names live in the input fields, so they are read before the popup is removed. A number
    // without a plus is passed on as typed, such as a short internal one.
    const phones = filled.map(({ name, number }) => ({
      name,
      number: number.startsWith('+') ? normalizeNumber(number) : number,
    }));
    this.remove();
    this.options.addExternalPhones(phones);
  }
}
