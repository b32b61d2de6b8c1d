/*
 * Draws the members step of the group settings: a template with a counter and, below it, a
 * RoomMembersListView over the `members` option. The two are kept current separately, as the
 * counter is written by showCount after a render and through followMembersCount, while the list
 * listens to the collection itself.
 */
import { View } from '../../components/view';
import { EDIT_GROUP_STEPS } from '../../core/consts';
import { Event } from '../../core/mvc';
import { groupTexts } from '../groupTexts';
import { StepView } from '../StepView';
import template from './GroupMembersSettingsView.hbs';
import { RoomMembersListView } from './RoomMembersListView';
import './adding.css';

/** Shows the members. Their menus talk to the server at once: the modal's Save has nothing to send for this step. */
@View({ className: 'group-settings group-settings--users' })
export class GroupMembersSettingsView extends StepView {
  initialize(): void {
    this.followMembersCount(this.showCount);
  }

  render(): this {
    const { members } = this.options;
    this.removeSubviews();
    this.$el.html(template());
    if (members) {
      const list = new RoomMembersListView({ model: this.model, members });
      this.setSubview('list', list);
      this.$el.append(list.render().el);
    }
    this.showCount();
    return this;
  }

  @Event('click .js-add-members')
  handleAddMembers(): void {
    this.options.setCurStep(EDIT_GROUP_STEPS.ADD_MEMBERS);
  }

  private showCount(): void {
    const count = this.membersCount;
    // An unknown count and zero both leave the counter empty; a count of 12 gives "Total: 12".
    this.$('.js-members-count').text(count ? groupTexts().t('total', { count }) : '');
  }
}
