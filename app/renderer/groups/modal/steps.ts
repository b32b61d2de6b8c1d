/*
 * Maps the step numbers of the group modal to the view that draws the step and the key of its
 * title. One table serves making a room and the other editing it. They are keyed by separate sets
 * of constants, so a number has a meaning only together with its table. The settings, permissions
 * and member-adding views stand in both and have to work in either mode.
 */
import { EDIT_GROUP_STEPS, NEW_GROUP_STEPS } from '../../core/consts';
import { GroupExtNumberView } from '../access/GroupExtNumberView';
import { GroupLinkView } from '../access/GroupLinkView';
import { AddUsersToGroupView } from '../adding/AddUsersToGroupView';
import { GroupMembersSettingsView } from '../adding/GroupMembersSettingsView';
import type { StepOptions } from '../StepView';
import { GroupCallsAndLinksView } from '../settings/GroupCallsAndLinksView';
import { GroupCallTypeView } from '../settings/GroupCallTypeView';
import { GroupPermissionsView } from '../settings/GroupPermissionsView';
import { GroupSettingsView } from '../settings/GroupSettingsView';

/**
 * The results of render and remove are unknown, so code that drives a step can't build on them.
 */
export interface Step {
  el: HTMLElement;
  render(): unknown;
  remove(): unknown;
}

/**
 * Holds classes, not instances: each has to be constructible from the same StepOptions.
 */
type Steps = Record<number, { View: new (options: StepOptions) => Step; titleKey: string }>;

export const CREATE_STEPS: Steps = {
  [NEW_GROUP_STEPS.BASE]: { View: GroupSettingsView, titleKey: 'new-modal-create' },
  [NEW_GROUP_STEPS.DETAILS]: { View: GroupCallsAndLinksView, titleKey: 'new-modal-create' },
  [NEW_GROUP_STEPS.PERMISSIONS]: { View: GroupPermissionsView, titleKey: 'permissions' },
  [NEW_GROUP_STEPS.ADD_MEMBERS]: { View: AddUsersToGroupView, titleKey: 'new-group-modal-adding-members' },
};

export const EDIT_STEPS: Steps = {
  [EDIT_GROUP_STEPS.BASE]: { View: GroupSettingsView, titleKey: 'new-modal-editing' },
  [EDIT_GROUP_STEPS.CALL_TYPES]: { View: GroupCallTypeView, titleKey: 'new-group-modal-possible-call-type' },
  [EDIT_GROUP_STEPS.EXTERNAL_LINK]: { View: GroupLinkView, titleKey: 'access-by-link' },
  [EDIT_GROUP_STEPS.EXTENSION_NUMBER]: { View: GroupExtNumberView, titleKey: 'extension-number' },
  [EDIT_GROUP_STEPS.PERMISSIONS]: { View: GroupPermissionsView, titleKey: 'permissions' },
  [EDIT_GROUP_STEPS.GROUP_MEMBERS]: { View: GroupMembersSettingsView, titleKey: 'chat-members' },
  [EDIT_GROUP_STEPS.ADD_MEMBERS]: { View: AddUsersToGroupView, titleKey: 'new-group-modal-adding-members' },
};
