export { GroupMemberView } from './GroupMemberView';
export { GroupUserItemView } from './GroupUserItemView';
export { GroupUserSelectItemView } from './GroupUserSelectItemView';
export { memberChipIcon } from './memberChipIcon';
export { findMembers } from './memberTexts';
export { PeopleListView } from './PeopleListView';
