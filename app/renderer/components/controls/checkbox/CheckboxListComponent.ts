/*
 * Draws a list of checkboxes from one model and passes their clicks back to it. A box toggles its
 * own small model, whose callback lands in `handleItemCheck`, and the list model records the state
 * and reports it outwards.
 */
import { ListenToModel } from '../../../core/mvc';
import { BaseView, View } from '../../view';
import { CheckboxComponent } from './CheckboxComponent';
import { CheckboxInputModel } from './CheckboxInputModel';
import checkboxListTemplate from './CheckboxListComponent.hbs';
import type { CheckboxListModel } from './CheckboxListModel';

@View({ tagName: 'ul', className: 'component-ui component-ui__checkbox-list' })
export class CheckboxListComponent extends BaseView<CheckboxListModel> {
  handleItemCheck(isChecked: boolean, value: unknown): void {
    this.model.checked(isChecked, value);
  }

  @ListenToModel('change:items')
  render(): this {
    const data = this.model.toJSON();
    // The old boxes go first, since the new ones are registered under the same indexes.
    this.removeSubviews();
    this.$el
      .html(checkboxListTemplate(data))
      .toggleClass('component-ui__checkbox-list--horizontally', Boolean(data.isHorizontally));

    for (const [index, { viewValue, value, isChecked }] of data.items.entries()) {
      const changeCheckedState = this.handleItemCheck.bind(this);
      const model = new CheckboxInputModel({ viewValue, value, isChecked, changeCheckedState });
      const checkbox = new CheckboxComponent({ model, isLikeRadio: data.isLikeRadio });
      this.registerSubview(String(index), checkbox);
      // `children` looks at the rows alone, so an `index` deeper inside a row isn't matched.
      this.$el.children(`[index="${index}"]`).append(checkbox.render().el);
    }
    return this;
  }
}
