/*
 * Draws a switch for each permission the room offers and keeps the switches true to the record. A
 * toggle goes through `handleToggle`, which may ask first, then writes the setting and redraws
 * from the record. Changes from elsewhere arrive through `followRoom`, which rebuilds the list
 * only if other permissions are offered than before.
 */
import type { SwitchComponent } from '../../components/controls/switch';
import { View } from '../../components/view';
import { ask, type Question, untilEvent } from '../../core/alerts';
import { CASES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { ListenToModel } from '../../core/mvc';
import { StepView } from '../StepView';
import template from './GroupPermissionsView.hbs';
import { isSwitchedOn, type Permission, setPermission, visiblePermissions } from './permissions';

@View({ className: 'group-settings__item-wrapper group-settings__item-wrapper--flex-column' })
export class GroupPermissionsView extends StepView {
  declare private permissions: Permission[];

  initialize(): void {
    // Worked out before any drawing, so `getPermissionsNumber` can answer without a `render`.
    this.permissions = visiblePermissions(this.model.attributes);
  }

  getPermissionsNumber(): number {
    return this.permissions.length;
  }

  render(): this {
    this.$el.html(template({ permissions: this.permissions }));
    for (const permission of this.permissions) {
      const title = this.word(permission.titleKey, CASES.DATIVE);
      // Each switch starts as off; `showSwitches` gives it its real state right after the loop.
      this.placeSwitch(permission.id, title, false, (isOn) => this.handleToggle(permission, isOn));
    }
    this.showSwitches();
    return this;
  }

  /** Another administrator may give the room a link meanwhile, or take it. */
  @ListenToModel('change')
  followRoom(): void {
    const permissions = visiblePermissions(this.model.attributes);
    // Compares the ids in order: "a,b" against "a,b" just resets the switches, while "a" against
    // "a,b" draws them anew. Drawing at every change would replace a switch that the user may have
    // the focus on.
    const isSameList = permissions.map(({ id }) => id).join() === this.permissions.map(({ id }) => id).join();
    // Stored before the branch, because both ways read the field.
    this.permissions = permissions;
    if (isSameList) this.showSwitches();
    else this.render();
  }

  private async handleToggle(permission: Permission, isOn: boolean): Promise<void> {
    const question = isOn ? undefined : this.questionBeforeOff(permission);
    // Switching on never asks. With a question, the record is written only after an answer that
    // counts as true.
    if (!question || (await ask(question))) setPermission(permission, this.model, isOn);
    // The switch has moved already when the user toggles it, so after a refusal this puts it back
    // to what the record says.
    this.showSwitches();
  }

  private questionBeforeOff({ id }: Permission): Question | undefined {
    // Another administrator may change the same setting, or take the link that it belongs to.
    const setting = id === 'byApproveAccess' ? 'link' : id;
    // For `byApproveAccess` the event is `change:link`, for `mobileOnlyMessageAccess` it is
    // `change:mobileOnlyMessageAccess`. Removing the view counts for both.
    const until = [untilEvent(this, 'remove'), untilEvent(this.model, `change:${setting}`)];
    if (id === 'mobileOnlyMessageAccess') {
      return {
        title: localizationManager.get('access-request-disable-only-mobile-title'),
        message: localizationManager.get('access-request-disable-only-mobile-message'),
        answers: [{ title: localizationManager.get('permit') }],
        until,
      };
    }
    // Approval is asked about only while requests are pending; permissions other than these two go
    // off without a question.
    if (id !== 'byApproveAccess' || !this.hasPendingRequests) return undefined;
    return {
      title: localizationManager.get('access-requests-change-link-title'),
      message: this.word('access-requests-change-link-message', CASES.ACCUSATIVE),
      answers: [{ title: localizationManager.get('ok') }],
      until,
    };
  }

  private showSwitches(): void {
    for (const permission of this.permissions) {
      // A permission with a single description shows it in both states, since the text for "off"
      // falls back to it.
      const { id, descriptionKey, offDescriptionKey = descriptionKey } = permission;
      const isOn = isSwitchedOn(permission, this.model.attributes);
      // The record may change before the first `render`, when there are no switches to set.
      this.getSubview<SwitchComponent>(id)?.setCheck(isOn);
      this.$(`.js-description-${id}`).text(this.word(isOn ? descriptionKey : offDescriptionKey, CASES.DATIVE));
    }
  }
}
