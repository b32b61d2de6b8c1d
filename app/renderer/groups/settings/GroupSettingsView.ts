/*
 * Draws the form for a room's picture, name and description and keeps it in step with the room
 * model both ways. Typing writes to the model, and the model's change events run the show methods,
 * which update the page. `render` rebuilds the markup and then calls several of those methods
 * itself, because they otherwise wait for a change. The entries for further settings come from
 * `EDIT_TYPES`, and a click on one hands its step number to `setCurStep`. One application event is
 * sent with true on initialize and with false on removal, so the two must stay paired.
 */
import { View } from '../../components/view';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { CASES, EDIT_GROUP_STEPS } from '../../core/consts';
import { cutText, generateDefaultGroupName } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event, ListenToModel } from '../../core/mvc';
import { getCallManager } from '../../records/calls';
import { ROOM_NAME_MAX_LENGTH } from '../../records/rooms';
import { areExtNumbersAvailable } from '../access/telephony';
import { StepView } from '../StepView';
import { chooseRegularCalls } from './chooseRegularCalls';
import { EDIT_TYPES, getEditItemValue } from './editTypes';
import { GroupAvatarView } from './GroupAvatarView';
import template from './GroupSettingsView.hbs';
import './GroupSettingsView.css';

/** The first step: picture, name and description, and for a room that exists the ways to its other settings. */
@View({ className: 'group-settings' })
export class GroupSettingsView extends StepView {
  initialize(): void {
    eventBus.trigger(APP_EVENTS.TOGGLE_NEW_GROUP, true);
    this.followMembersCount(this.showMembersCount);
    // Whether the call type may be edited depends on the running conferences as well as on the
    // room, and no event of the room's model tells of those.
    this.listenTo(getCallManager().conferenceCollection, 'update reset', () =>
      this.slide('.js-entry-call-type', this.getEditActionAvailable(EDIT_GROUP_STEPS.CALL_TYPES)),
    );
  }

  render(): this {
    const { isCreate, handleAvatarChange } = this.options;
    const room = this.model.attributes;
    const entries = EDIT_TYPES.map((entry) => ({ ...entry, title: this.word(entry.titleKey) }));
    // The old subviews go before the markup that holds them is replaced.
    this.removeSubviews();
    this.$el.toggleClass('group-settings--compact', !isCreate).html(template({ name: room.name, isCreate, entries }));
    this.setSubview('avatar', new GroupAvatarView({ model: this.model, handleAvatarChange }));
    this.renderSubview('avatar');
    if (isCreate) {
      const title = localizationManager.get('new-group-modal-channel-mode');
      this.placeSwitch('channelMode', title, room.readOnly, (isOn) => this.handleCheckedChannelMode(isOn));
    }
    // The template gets only the name, the mode and the entries; placeholders, description, values
    // and the count are filled in from here on.
    this.handleSettingsView();
    this.showDescription();
    this.showEntries();
    this.showMembersCount();
    return this;
  }

  @Event('input .js-group-name')
  handleName({ target }: JQuery.TriggeredEvent): void {
    // The field is shortened first, so the model takes the same text that the field shows.
    if (target.value.length > ROOM_NAME_MAX_LENGTH) target.value = cutText(target.value, ROOM_NAME_MAX_LENGTH);
    this.model.set({ name: target.value });
  }

  @Event('input .js-group-description')
  handleDescription({ target }: JQuery.TriggeredEvent): void {
    // Blanks at the ends don't count towards the limit. The field keeps them while someone types
    // and is overwritten only when the text is too long.
    const text: string = target.value.trim();
    if (text.length > config.groupDescMaxLength) target.value = cutText(text, config.groupDescMaxLength);
    this.model.set({ description: target.value.trim() });
  }

  /** Enter alone presses the modal's button. */
  @Event('keydown .js-group-description')
  keepLineBreak(event: JQuery.TriggeredEvent): void {
    // The event stops here and doesn't reach handlers further up, while the browser still puts in
    // the line break, as its default action is not prevented.
    if (event.key === 'Enter' && event.shiftKey) event.stopPropagation();
  }

  @Event('click .js-fill-default')
  fillDefaultName(): void {
    // The field is not touched here: `showName` fills it when the model reports the change.
    this.model.set({ name: generateDefaultGroupName() });
  }

  @Event('click .js-edit-step')
  openStep({ currentTarget }: JQuery.TriggeredEvent): void {
    this.options.setCurStep(Number(currentTarget.dataset.step));
  }

  @ListenToModel('change:name')
  showName(): void {
    const $field = this.$('.js-group-name');
    // Typed text comes back here through the change event and already matches, so the field is
    // left alone; a name set elsewhere, such as the default one, is written.
    if ($field.val() !== this.model.get('name')) $field.val(this.model.get('name') ?? '');
  }

  @ListenToModel('change:description')
  showDescription(): void {
    const text = this.model.get('description') ?? '';
    const $field = this.$('.js-group-description');
    // A blank at its end is not part of the text, and may be followed by a word.
    if (String($field.val()).trim() !== text) $field.val(text);
    this.showCounter();
  }

  @ListenToModel('change:link change:extensionNumber change:supportedCallTypes change:readOnly')
  showEntries(): void {
    for (const { step, type } of EDIT_TYPES) {
      const $entry = this.$(`.js-entry-${type}`).toggle(this.getEditActionAvailable(step));
      // `getEditItemValue` gives an empty text for the members, which would wipe the count that
      // `showMembersCount` has put there.
      if (step !== EDIT_GROUP_STEPS.GROUP_MEMBERS)
        $entry.find('.js-value').text(getEditItemValue(step, this.model.attributes));
    }
  }

  @ListenToModel('change:readOnly')
  handleSettingsView(): void {
    // The agreed texts begin small, and no style reaches the first letter of a placeholder.
    const label = (text: string) => ({ placeholder: text.charAt(0).toUpperCase() + text.slice(1), 'aria-label': text });
    this.$('.js-group-name').attr(label(this.word('new-modal-name')));
    this.$('.js-group-description').attr(label(this.word('new-modal-description')));
    const noun = localizationManager.getCase(
      this.model.get('readOnly') ? 'channel-case' : 'group-case',
      CASES.GENITIVE,
    );
    const hint = localizationManager.getFormatting('new-modal-name-desc', [noun, generateDefaultGroupName()]);
    this.$('.js-name-hint').text(hint);
  }

  remove(options?: unknown): this {
    eventBus.trigger(APP_EVENTS.TOGGLE_NEW_GROUP, false);
    return super.remove(options);
  }

  /**
   * A channel, with `readOnly` set, offers neither an extension number nor call types. Call types
   * are also closed while the collection holds a conference of this room; a new room without a
   * `roomID` skips that search. Other steps are open to both kinds of room.
   */
  private getEditActionAvailable(step: number): boolean {
    const { readOnly, roomID } = this.model.attributes;
    if (step === EDIT_GROUP_STEPS.EXTENSION_NUMBER) return !readOnly && areExtNumbersAvailable();
    if (step !== EDIT_GROUP_STEPS.CALL_TYPES) return true;
    return !readOnly && !(roomID && getCallManager().conferenceCollection.findWhere({ roomID }));
  }

  private handleCheckedChannelMode(isOn: boolean): void {
    // The field holds 1 or 0, not a boolean. Turning the mode off again leaves the call types as
    // they are.
    this.model.set({ readOnly: Number(isOn) });
    if (isOn) chooseRegularCalls(this.model);
  }

  /**
   * Counts the trimmed text in the model, not the field: "Hi " counts as 2.
   */
  private showCounter(): void {
    this.$('.js-description-counter').text(
      `${this.model.get('description')?.length ?? 0} / ${config.groupDescMaxLength}`,
    );
  }

  private showMembersCount(): void {
    // A count of 0 shows as nothing.
    this.$('.js-entry-members .js-value').text(this.membersCount || '');
  }
}
