/*
 * Shows the picker in a dialog and turns its choice into the lists of who is to ring. The lists
 * are made just before the dialog submits, so an ending without the call button resolves with
 * undefined.
 */
import { ask, type Ending } from '../../core/alerts';
import { chooseWhomToRing, type WhomToRing } from '../../records/calls';
import type { AnyChat } from '../../records/chats';
import { SelectCallMembersView } from './SelectCallMembersView';

export interface PickerTexts {
  title: string;
  cancel: string;
  call: string;
}

/** Asks whom a group's call rings, and answers the lists for `startOutgoingCall`. */
export async function openMemberPicker(
  chat: AnyChat,
  texts: PickerTexts,
  until: Ending[],
): Promise<WhomToRing | undefined> {
  let lists: WhomToRing | undefined;
  const picker: SelectCallMembersView = new SelectCallMembersView({
    model: chat,
    // Must not run while the view is being constructed, as `picker` has no value until the
    // constructor returns.
    handleBtnDisabled: (isDisabled) => picker.trigger('ready', !isDisabled),
  });
  await ask({
    title: texts.title,
    cancelBtn: texts.cancel,
    answers: [{ title: texts.call, isBtnDisabled: true }],
    // While the picker is still there.
    beforeSubmit() {
      // An unknown number of members counts as 0 here.
      lists = chooseWhomToRing(picker.getChoice(), chat.getUsersCount() ?? 0);
    },
    hasInput: () => picker.hasChoice,
    subview: { template: picker, templateScrolling: true },
    optionalClass: 'popup--select-call-members',
    until,
  });
  return lists;
}
