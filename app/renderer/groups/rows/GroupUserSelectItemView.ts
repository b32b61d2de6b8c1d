/*
 * Draws a candidate's row, where a click picks the person or switches a role. A role click writes
 * the status into the record, while a pick is handed to the owner through `onUserSelection`. The
 * marks are redrawn from the record's change events, so a choice made elsewhere shows here as
 * well.
 */
import { View } from '../../components/view';
import { CONFERENCE_TYPES } from '../../core/consts';
import { deleteStatus } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { CallTypeFlags } from '../../records/rooms';
import { type PersonModel, USER_STATUS, USER_TYPE } from '../../records/users';
import { PersonRowView } from './PersonRowView';
import template from './pickRowEnd.hbs';

interface Options {
  onUserSelection(user: PersonModel): void;
  supportedCallTypes?: string | CallTypeFlags;
  /** The list holds one room's members, who have their roles already. */
  isGroupUsersList?: boolean;
  readOnly?: number;
}

const ROLE_BITS = { admin: USER_STATUS.ADMIN, speaker: USER_STATUS.SPEAKER };

/** A candidate in a picker. Choice, highlight and roles are the record's: `isSelected`, `isHighLighted`, `status`. */
@View({ tagName: 'li', className: 'group-user__item' })
export class GroupUserSelectItemView extends PersonRowView<Options> {
  initialize(): void {
    super.initialize();
    this.listenTo(this.model, 'change:isSelected change:isHighLighted change:isShow', this.showMarks);
  }

  render(): this {
    this.el.id = `group-user-${this.model.id}`;
    super.render();
    // The base class has just replaced the markup, so the checkbox has to be set again after it.
    this.showMarks();
    return this;
  }

  protected activate({ target }: JQuery.TriggeredEvent): void {
    // `closest` climbs from the target, so a click on the icon inside a toggle counts as the
    // toggle. Enter or the space bar on the row has the row itself as target, finds no bit and so
    // picks the person.
    const bit = Object.entries(ROLE_BITS).find(([role]) => target.closest(`.js-selected-${role}`))?.[1];
    const isSelected = this.model.get('isSelected');
    // XOR flips this one role and leaves the other bits alone.
    if (bit) this.model.setUserStatus(this.status ^ bit);
    // A role click on someone not yet picked picks them too; on someone picked it leaves the
    // choice as it is.
    if (!bit || !isSelected) this.options.onUserSelection(this.model);
  }

  protected drawEnd(): string {
    const { supportedCallTypes: types, isGroupUsersList, readOnly } = this.options;
    const { name, type = USER_TYPE.DEFAULT } = this.model.attributes;
    // Call types come either as one string or as an object of flags.
    const isModerated = typeof types === 'string' ? types === CONFERENCE_TYPES.CONFERENCE : types?.conference;
    return template({
      name,
      offersAdmin: !isGroupUsersList && type === USER_TYPE.DEFAULT,
      offersSpeaker: !isGroupUsersList && isModerated && !readOnly,
    });
  }

  protected showRole(): void {
    for (const [role, bit] of Object.entries(ROLE_BITS)) {
      const hasRole = Boolean(this.status & bit);
      const title = localizationManager.get(
        `group-members-menu-${hasRole ? `remove-${role}-rights` : `set-as-${role}`}`,
      );
      const $toggle = this.$(`.js-selected-${role}`).attr({ 'data-melbo-title': title, 'aria-label': title });
      $toggle.find('svg').toggleClass(`svg-icon__${role}--active`, hasRole);
    }
  }

  private get status(): number {
    return this.model.getUserStatus() ?? USER_STATUS.USUAL;
  }

  private showMarks(): void {
    const { isSelected = false, isHighLighted = false, isShow } = this.model.attributes;
    this.$el.toggleClass('group-user__item--active', isSelected).toggleClass('group-user__item--hover', isHighLighted);
    this.$('.js-user-picked').prop('checked', isSelected);
    // A record without `isShow` is hidden too: the row needs a true value to be seen.
    this.el.hidden = !isShow;
    // Whoever is not picked holds neither role, so dropping the choice takes both away. This runs
    // on `render` as well, which means that drawing a row can write to its record.
    if (!isSelected) this.model.setUserStatus(deleteStatus(this.status, ROLE_BITS.admin | ROLE_BITS.speaker));
  }
}
