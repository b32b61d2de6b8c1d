/*
 * Shows a list of checkboxes for what is wrong with a participant and remembers which are ticked.
 * Each change goes through tick, which updates the list and tells the owner whether its button
 * should be disabled. The owner reads the result with getAction when the dialog is submitted.
 */
import { CheckboxListComponent, CheckboxListModel } from '../../components/controls/checkbox';
import { BaseView, View } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import mediaReportTemplate from './mediaReportTemplate.hbs';
import './participantMenu.css';

const PROBLEMS = ['do-not-see-user', 'do-not-hear-user'];

/** What is wrong with a participant, in the user's own order of ticking. */
@View({ className: 'media-report' })
export class MediaReportView extends BaseView<undefined, { handleBtnDisabled(isDisabled: boolean): void }> {
  /**
   * Declared without a value, so no field initialiser can reset the list after initialize has set
   * it.
   */
  declare private ticked: string[];

  initialize(): void {
    this.ticked = [];
  }

  getAction(): string {
    return this.ticked.map((problem) => localizationManager.get(problem)).join(', ');
  }

  render(): this {
    this.removeSubviews();
    this.$el.html(mediaReportTemplate());
    const items = PROBLEMS.map((value) => ({ value, viewValue: localizationManager.get(value), isChecked: false }));
    const changeCheckedState = (isChecked: boolean, problem: string) => this.tick(isChecked, problem);
    const list = new CheckboxListComponent({ model: new CheckboxListModel({ items, changeCheckedState }) });
    this.registerSubview('problems', list);
    this.$('.js-checkbox-wrapper').append(list.render().el);
    return this;
  }

  private tick(isChecked: boolean, problem: string): void {
    // Taking the problem out first prevents duplicates and puts a new tick last. From [hear, see],
    // unticking hear leaves [see], and ticking it again gives [see, hear].
    const others = this.ticked.filter((ticked) => ticked !== problem);
    this.ticked = isChecked ? [...others, problem] : others;
    this.options.handleBtnDisabled(this.ticked.length === 0);
  }
}
