import { ConfirmModalView } from '../../components/popup';
import { chooseWhomToRing, type WhomToRing } from '../../records/calls';
import type { AnyChat } from '../../records/chats';
import { SelectCallMembersView } from './SelectCallMembersView';

export interface PickerTexts {
  title: string;
  cancel: string;
  call: string;
}

/** Asks whom a group's call rings, and hands on the lists for `startOutgoingCall`. The popup is its opener's to remove. */
export function openMemberPicker(
  chat: AnyChat,
  texts: PickerTexts,
  onChosen: (lists: WhomToRing) => void,
): ConfirmModalView {
  const picker = new SelectCallMembersView({
    model: chat,
    handleBtnDisabled: (isDisabled) => popup.handleBtnDisabled(isDisabled),
  });
  const action = () => {
    const lists = chooseWhomToRing(picker.getChoice(), chat.getUsersCount() ?? 0);
    if (lists) onChosen(lists);
  };
  const popup = new ConfirmModalView({
    title: texts.title,
    cancelBtn: texts.cancel,
    submits: [{ title: texts.call, isBtnDisabled: true, action }],
    subview: { template: picker, templateScrolling: true },
    optionalClass: 'popup--select-call-members',
  });
  return popup.open();
}
