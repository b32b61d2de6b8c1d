/*
 * Lets the user choose between regular calls and a conference, and for regular calls whether to
 * hide participants without audio or video. The controls write into the room's record, and its
 * change events set the controls in turn, so changes made elsewhere appear too. `render` builds
 * the controls anew from the record.
 */
import { RadioComponent, RadioInputModel } from '../../components/controls/radio';
import type { SwitchComponent } from '../../components/controls/switch';
import { View } from '../../components/view';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { ListenToModel } from '../../core/mvc';
import { CALL_TYPE } from '../../records/rooms';
import { StepView } from '../StepView';
import { chooseRegularCalls } from './chooseRegularCalls';
import template from './GroupCallTypeView.hbs';

const TITLE_KEYS = {
  [CALL_TYPE.REGULAR]: 'new-group-modal-call',
  [CALL_TYPE.CONFERENCE]: 'new-group-modal-conference',
};

@View({ className: 'group-settings__item-wrapper' })
export class GroupCallTypeView extends StepView {
  render(): this {
    const { supportedCallTypes, hideUsersWithoutAudioVideo } = this.model.attributes;
    const canHide = compareAvailabilityFeatures(MIN_SERVER_VERSION.HIDE_PARTICIPANTS_REGULAR_CALL);
    // The old controls go before their markup is replaced, so a second `render` leaves none
    // behind.
    this.removeSubviews();
    this.$el.html(template({ isCreate: this.options.isCreate, canHide, isRegular: supportedCallTypes?.regular }));
    this.renderSwitchCallType();
    // The switch exists only if the version check passes. It gives true or false, while the record
    // keeps 1 or 0.
    if (canHide) {
      this.placeSwitch(
        'hideParticipants',
        localizationManager.get('hide-participants'),
        hideUsersWithoutAudioVideo,
        (isOn) => this.model.set({ hideUsersWithoutAudioVideo: Number(isOn) }),
      );
    }
    return this;
  }

  @ListenToModel('change:supportedCallTypes')
  handleChangeVisibleSettingHideParticipants(): void {
    this.slide('.js-hide-participants', this.model.get('supportedCallTypes')?.regular);
    // The record can change before the first `render`, when there is no radio control yet.
    const choice = this.getSubview<RadioComponent<CALL_TYPE>>('callType');
    if (choice) choice.model.value = this.callType;
  }

  @ListenToModel('change:hideUsersWithoutAudioVideo')
  showHiding(): void {
    const isHidden = Boolean(this.model.get('hideUsersWithoutAudioVideo'));
    // There is no switch before the first `render`, nor when the version check has failed.
    this.getSubview<SwitchComponent>('hideParticipants')?.setCheck(isHidden);
  }

  private get callType(): CALL_TYPE {
    // The conference flag decides: a room with no call types set counts as regular here.
    return this.model.get('supportedCallTypes')?.conference ? CALL_TYPE.CONFERENCE : CALL_TYPE.REGULAR;
  }

  private renderSwitchCallType(): void {
    const model = new RadioInputModel<CALL_TYPE>({
      items: [CALL_TYPE.REGULAR, CALL_TYPE.CONFERENCE],
      value: this.callType,
      isHorizontally: true,
      // Titles are looked up by call type, so a new type in `items` needs its key in `TITLE_KEYS`.
      displayFn: (type) => localizationManager.get(TITLE_KEYS[type]),
    });
    const choice = new RadioComponent({ model });
    // Listens before the control is rendered, and through `listenTo`, so the link ends with this
    // view.
    this.listenTo(choice, 'selected', this.handleToggleCallType);
    this.setSubview('callType', choice);
    this.renderSubview('callType');
  }

  private handleToggleCallType(type: CALL_TYPE): void {
    // The conference is set as a new object with both flags, which keeps them opposite. Flags
    // changed inside the old object would raise no change event, since Backbone compares the old
    // value with the new one.
    if (type === CALL_TYPE.REGULAR) chooseRegularCalls(this.model);
    else this.model.set({ supportedCallTypes: { regular: false, conference: true } });
  }
}
