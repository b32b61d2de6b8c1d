export { GroupMemberView } from './GroupMemberView';
export { GroupUserItemView } from './GroupUserItemView';
export { GroupUserSelectItemView } from './GroupUserSelectItemView';
export { findMembers } from './memberTexts';
export { PeopleListView } from './PeopleListView';
