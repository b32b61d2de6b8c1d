/*
 * Shows the group modal and leads the user through its steps, which share one working record. A
 * new room moves on and back through `goTo`; in an edit a step is entered by `setCurStep`, which
 * notes the changes so far, and `undoStep` returns to them. `finish` settles the name and starts
 * `save`, and `send` takes one of three ways: a new room, a group out of a private call, or the
 * changes to a room that exists. A save outlives the closed modal, so `remove` leaves the records
 * to it while one is running.
 */
import { plainName } from '../../../shared/plainName';
import { takeFocus } from '../../components/focus';
import { BasePopupView, setButtonDisabled } from '../../components/popup';
import { View } from '../../components/view';
import { sendForm, tellRefusal } from '../../connection/rest';
import { endWithSession, loginUserManager } from '../../connection/session';
import { ask, tell, untilEvent } from '../../core/alerts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CASES, EDIT_GROUP_STEPS, NEW_GROUP_STEPS } from '../../core/consts';
import { generateDefaultGroupName, getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { Event } from '../../core/mvc';
import { type AnyChat, untilChatGoes } from '../../records/chats';
import { type RoomAttributes, RoomModel, type RoomRecord } from '../../records/rooms';
import type { UserAttributes } from '../../records/users';
import { showInvitation } from '../access/InvitationDialogView';
import { AddUsersToGroupView } from '../adding/AddUsersToGroupView';
import { groupTexts } from '../groupTexts';
import { GroupPermissionsView } from '../settings/GroupPermissionsView';
import { openNewRoom, seatCallers } from './createRoom';
import template from './GroupSettingsModalView.hbs';
import type { GroupModalOptions } from './modalOptions';
import { NewRoom } from './NewRoom';
import { RoomEdit } from './RoomEdit';
import { CREATE_STEPS, EDIT_STEPS, type Step } from './steps';
import { createWorkingRecord, dropPhones, editsOf, resetModel } from './workingRecord';
import './GroupSettingsModalView.css';

const ACTION_TEXTS = {
  handleSave: 'create',
  handleEdit: 'save',
  handleClose: 'cancel',
  handlePrevState: 'back',
  handleNextState: 'next',
} as const;

type Action = keyof typeof ACTION_TEXTS;

/** Creates or edits a room, step by step. It closes after a save only when the server has taken all of it. */
@View({ className: 'popup-layout', escapeEvent: 'groupSettingsModal', enterSubmittedEvent: 'groupSettingsModal' })
export class GroupSettingsModalView extends BasePopupView<undefined, { modal: GroupModalOptions }> {
  /**
   * The fields are only declared: Backbone's constructor calls `initialize`, which fills them, and
   * a class initialiser would run after `super` and overwrite what it has set.
   */
  declare isRendered: boolean;
  declare private record: RoomModel;
  declare private edit: RoomEdit;
  declare private newRoom: NewRoom;
  declare private curStep: number;
  /** Where a step was entered from, and what the user had changed until then. */
  declare private history: { step: number; edits: RoomAttributes }[];
  declare private step?: Step;
  declare private isSaving: boolean;
  declare private letGo?: () => void;

  constructor(options: GroupModalOptions) {
    super({ modal: options });
  }

  initialize(): void {
    super.initialize();
    const { isCreate, model, initialStep = 0 } = this.options.modal;
    this.record = createWorkingRecord(isCreate ? undefined : model);
    this.edit = new RoomEdit(this.record);
    Object.assign(this, { curStep: initialStep, history: [], isRendered: false, isSaving: false });
    // An edit gets an empty record of its own here, which is used when a private call becomes a
    // group. The object lives as long as the modal, so a second try can take up the room of the
    // first.
    this.newRoom = new NewRoom(isCreate ? this.record : new RoomModel());
    // A channel keeps no telephone numbers, and the wording of the title depends on `readOnly`, so
    // both follow the switch at once.
    this.listenTo(this.record, 'change:readOnly', () => {
      if (this.record.get('readOnly')) dropPhones(this.record);
      this.showTitle();
    });
    if (!isCreate && model?.chat) this.follow(model.chat);
    endWithSession(this);
    this.listenTo(eventBus, APP_EVENTS.DELETE_ROOM, (room?: RoomRecord) => {
      // The first condition matters for a room that is not made yet: without it, two missing ids
      // would count as equal and close the form.
      if (room?.roomID && room.roomID === model?.roomID) this.giveUp('chat-gone');
    });
  }

  render(): this {
    this.isRendered = true;
    this.$el.html(template());
    this.renderGroupSettingsStep();
    return this;
  }

  setCurStep(step: number): void {
    // Noted before the step changes, while the record holds just what was entered up to here.
    // `goTo` by itself notes nothing, so going back in a new room keeps the input.
    this.history.push({ step: this.curStep, edits: editsOf(this.record) });
    this.goTo(step);
  }

  @Event('click .group-modal__buttons > .js-secondary')
  handleSecondary(): void {
    // `Back` keeps what was entered. Otherwise the button closes the form, during a save or when
    // there is no step to return to, or else takes back the current step.
    if (this.secondaryAction === 'handlePrevState') this.goTo(this.curStep - 1);
    else if (this.isSaving || this.history.length === 0) this.handleCancel();
    else this.undoStep();
  }

  @Event('click .group-modal__buttons > .js-action')
  handleSubmit(): void {
    // `showSaving` makes this true for the length of a save, so a second press sends nothing.
    if (this.isActionDisabled) return;
    if (this.action === 'handleNextState') this.goTo(this.curStep + 1);
    else this.finish();
  }

  remove(options?: unknown): this {
    // A running save reads this flag to learn whether the modal still stands.
    this.isRendered = false;
    // Comes before the step goes, so that nothing its removal sets off reaches the listeners of
    // this view.
    this.stopListening();
    this.step?.remove();
    this.step = undefined;
    // A save that is refused may be tried once more.
    if (!this.isSaving) this.releaseRecords();
    this.letGo?.();
    // The loader waits for this event to drop the modal and to remove itself.
    this.trigger('closed');
    return super.remove(options);
  }

  protected makesWay(): boolean {
    return !this.isSaving && !this.hasInput;
  }

  /** Other administrators may change the room meanwhile, or take the user's right to. */
  private follow(chat: AnyChat): void {
    const takeRoom = () => {
      const room = chat.get('room');
      if (room) this.edit.follow(room as RoomRecord);
    };
    // Keeps hold of the chat for as long as the modal stands; `remove` lets it go.
    this.letGo = chat.hold();
    // The code of this modal may have taken its time to come.
    takeRoom();
    this.listenTo(chat, 'change:room', () => {
      // Comes before the room is taken over, as `giveUp` removes the modal and there is nothing
      // left to update.
      if (!chat.hasAdmin()) return this.giveUp('no-longer-admin');
      takeRoom();
      this.showContested();
    });
    // The user's own input can raise or settle a conflict too, not just a change from outside.
    this.listenTo(this.record, 'change', this.showContested);
  }

  /** A save that is under way tells itself how it ends. */
  private giveUp(reason: 'no-longer-admin' | 'chat-gone'): void {
    const { t } = groupTexts();
    // Read before `remove`, which drops the step and with it the people picked.
    const message = this.edit.hasUnsaved(this.picks) ? t('changes-not-saved') : undefined;
    // That a chat has gone shows by itself.
    if (!this.isSaving && (message || reason === 'no-longer-admin'))
      void tell({ title: t(reason), message, cancelBtn: localizationManager.get('close') });
    this.remove();
  }

  private get action(): Action {
    if (!this.options.modal.isCreate) return 'handleEdit';
    return this.curStep === NEW_GROUP_STEPS.ADD_MEMBERS ? 'handleSave' : 'handleNextState';
  }

  private get secondaryAction(): Action {
    // During a save there is no way back to an earlier step, so the button of a new room turns
    // from `Back` to `Close`.
    const canGoBack = this.options.modal.isCreate && this.curStep !== NEW_GROUP_STEPS.BASE && !this.isSaving;
    return canGoBack ? 'handlePrevState' : 'handleClose';
  }

  /** The people to add to a room that exists. They belong to the step, and go with it. */
  private get picks(): UserAttributes[] {
    const picked = this.step instanceof AddUsersToGroupView ? this.step.getTempUsersCollection() : undefined;
    // Copies, so that a save that has begun does not depend on the models of the step.
    return picked?.map(({ attributes }) => ({ ...attributes })) ?? [];
  }

  protected get hasInput(): boolean {
    if (this.isSaving) return false;
    if (!this.options.modal.isCreate) return this.edit.hasUnsaved(this.picks);
    const { name, description, file, users } = this.record.attributes;
    // Spaces alone are no input, so a form with nothing else in its fields closes without a
    // question.
    return Boolean(name?.trim() || description?.trim() || file || users?.length);
  }

  private get isActionDisabled(): boolean {
    // A new room may be made with nobody picked, but adding people to an existing one needs at
    // least one pick.
    const needsPicks = !this.options.modal.isCreate && this.curStep === EDIT_GROUP_STEPS.ADD_MEMBERS;
    return this.isSaving || (needsPicks && this.picks.length === 0);
  }

  private get stepEntry() {
    return (this.options.modal.isCreate ? CREATE_STEPS : EDIT_STEPS)[this.curStep] as (typeof EDIT_STEPS)[number];
  }

  private goTo(step: number): void {
    // Kept so that an empty permissions step is passed over the way the user was going. If that is
    // step 2, coming from 1 gives 1 and leads on to 3, while coming from 3 gives -1 and leads back
    // to 1.
    const direction = Math.sign(step - this.curStep);
    this.curStep = step;
    this.renderGroupSettingsStep();
    const isEmpty = this.step instanceof GroupPermissionsView && this.step.getPermissionsNumber() === 0;
    if (isEmpty && this.options.modal.isCreate) this.goTo(step + direction);
    else if (!this.el.contains(document.activeElement)) takeFocus(this.el);
  }

  private undoStep(): void {
    const { step, edits } = this.history.pop() ?? { step: EDIT_GROUP_STEPS.BASE, edits: {} };
    // Comes before `goTo`, so that the step is drawn with the restored values.
    resetModel(this.record, edits);
    this.goTo(step);
  }

  private finish(): void {
    // As the server will tell it. Any other would look like a name that somebody else has given meanwhile.
    const name = plainName(this.record.get('name') ?? '');
    // A name of three spaces, for example, is replaced by a generated one. This has to be set
    // before `isValid` looks at the record.
    this.record.set({ name: name.trim() ? name : generateDefaultGroupName() });
    if (!this.record.isValid()) return;
    if (this.options.modal.isCreate && this.record.soloUsersGroup()) void this.checkSoleMember();
    else void this.save();
  }

  private renderGroupSettingsStep(): void {
    const { isCreate, model, excludeIds, excludeRoomIds, accessRequestsCount } = this.options.modal;
    this.step?.remove();
    this.step = new this.stepEntry.View({
      model: this.record,
      chat: model?.chat,
      members: model?.userModels,
      isCreate,
      excludeIds,
      excludeRoomIds,
      accessRequestsCount,
      setCurStep: (step) => this.setCurStep(step),
      handleAvatarChange: () => Object.assign(this.edit, { isAvatarChanged: true }),
      handleUsersCollectionChange: () => this.showButtons(),
    });
    // The element is in the document before it renders, which focusing or measuring anything
    // inside it needs.
    this.$('.js-content').append(this.step.el).scrollTop(0);
    this.step.render();
    this.showContested();
    this.showTitle();
    // Comes after the new step is in place, since the state of the button depends on the people
    // picked there.
    this.showButtons();
  }

  private word(key: string): string {
    return getFormattedStrWithChatTypeCase(this.record.get('readOnly'), key, CASES.GENITIVE);
  }

  private showContested(): void {
    const { t } = groupTexts();
    const names: Partial<Record<string, string>> = {
      name: this.word('new-modal-name'),
      description: t('description'),
      avatar: t('picture'),
      link: localizationManager.get('access-by-link'),
    };
    // A contested attribute without an entry above is left out: `name` and `safeChat` together
    // give just the word for the name. With no word left the notice is hidden.
    const what = this.edit.contested.flatMap((name) => names[name]?.toLowerCase() ?? []).join(', ');
    this.$('.js-notice')
      .prop('hidden', !what)
      .text(what && t('changed-by-both', { what }));
  }

  private showTitle(): void {
    this.$('.js-title').text(this.word(this.stepEntry.titleKey));
    this.nameAfterTitle();
  }

  private showButtons(): void {
    const label = (selector: string, action: Action) => {
      // Closing does not take back what is being sent, so the button then says `close` and not
      // `cancel`.
      const isPastCancelling = this.isSaving && action === 'handleClose';
      const text = localizationManager.get(isPastCancelling ? 'close' : ACTION_TEXTS[action]);
      // `aria-label` keeps the button's name when the loader icon takes the place of its text.
      return this.$(`.group-modal__buttons > ${selector}`)
        .text(text)
        .attr({ 'data-action': action, 'data-step': this.curStep, 'aria-label': text });
    };
    label('.js-secondary', this.secondaryAction);
    const $action = label('.js-action', this.action);
    // Comes after `label`, whose `text` would wipe the icon out.
    if (this.isSaving) $action.html(String(injector.get('icon.registry').get('loader', 'actions', {})));
    setButtonDisabled($action, this.isActionDisabled);
  }

  private async checkSoleMember(): Promise<void> {
    // The cancelling answer leads back to the form, where people can be added. The question does
    // not outlast the modal either.
    const mayGoOn = await ask({
      title: this.word('new-modal-continue-chat-creating'),
      message: this.word('new-modal-only-member-in-chat'),
      answers: [{ title: localizationManager.get('continue') }],
      cancelBtn: localizationManager.get('new-group-modal-add-members'),
      until: [untilEvent(this, 'remove')],
    });
    if (mayGoOn) await this.save();
  }

  private releaseRecords(): void {
    for (const record of [this.record, this.newRoom.record]) record.release();
  }

  private showSaving(isSaving: boolean): void {
    this.isSaving = isSaving;
    // Comes before the content turns inert, which would take the focus away from a field inside
    // it.
    takeFocus(this.el);
    // What was typed now would be neither sent nor kept.
    this.$('.js-content').prop('inert', isSaving);
    this.showButtons();
  }

  /** Goes on when the modal is closed meanwhile, but not into another session. */
  private async save(): Promise<void> {
    // Held until the save has ended, also by a rejection, so that a reload does not cut off a
    // request. If the modal has closed meanwhile, `remove` has left the records to be released
    // here.
    const letPageReload = pageReload.hold();
    await this.saveAndFollowUp().finally(() => {
      letPageReload();
      if (!this.isRendered) this.releaseRecords();
    });
  }

  private async saveAndFollowUp(): Promise<void> {
    const isSameSession = loginUserManager.watchSession();
    // Read once and now: `send` may run again after the modal has closed, when the step with the
    // picks is gone.
    const { picks } = this;
    this.showSaving(true);
    const followUp = await sendForm({
      el: this.el,
      title: this.record.get('name'),
      send: () => this.send(picks),
      until: [untilChatGoes(this.options.modal.model?.roomID)],
    });
    if (!isSameSession()) return;
    // Read before `remove` clears the flag; a form that closes because of its own success would
    // otherwise look like one that the user has left.
    const isWaitedFor = this.isRendered;
    if (followUp) {
      if (isWaitedFor) this.remove();
      return followUp(isWaitedFor);
    }
    if (!isWaitedFor) return;
    // The form is still open, so it becomes usable again with its input, and the next press can
    // send what was refused.
    this.showSaving(false);
    tellRefusal();
  }

  /**
   * Answers what is to happen once the modal has closed; nothing, or a rejection, when the server refused. Who has closed
   * it before is busy with something else by now, which nothing may cover.
   */
  private async send(picks: UserAttributes[]): Promise<((isWaitedFor: boolean) => Promise<void> | void) | undefined> {
    const { isCreate, isPrivateCall, userInitiate, moveToRoom } = this.options.modal;
    if (isCreate) {
      const room = await this.newRoom.create();
      if (!room) return undefined;
      return async (isWaitedFor) => {
        if (!isWaitedFor) return;
        await openNewRoom(room);
        if (room.link || room.extensionNumber) showInvitation(room);
      };
    }
    if (isPrivateCall) {
      const target = this.record.get('chatId');
      // When `chatId` is the user's own id, the partner is `userInitiate`; otherwise `chatId` is
      // already the partner.
      const partnerId = target === loginUserManager.getUserId() ? userInitiate : target;
      // Has to be finished before `create`, which makes the room out of the record that is filled
      // here.
      await seatCallers(this.newRoom.record, partnerId ?? '', picks);
      const room = await this.newRoom.create();
      if (!room) return undefined;
      return async (isWaitedFor) => {
        if (isWaitedFor) await openNewRoom(room);
        // Called even when nobody waits: whoever opened the modal still gets the id of the room,
        // while opening the room is left out.
        if (room._id) moveToRoom?.(room._id);
      };
    }
    if (!(await this.edit.save(picks))) return undefined;
    return (isWaitedFor) => {
      const { room, hasMadeLink } = this.edit;
      // Somebody else may have made yet another one, of which the record knows.
      const link = this.record.getLink();
      if (isWaitedFor && hasMadeLink && link) showInvitation({ ...room, link });
      if (room?._id) moveToRoom?.(room._id);
    };
  }
}
