/*
 * Builds the settings for the start with the system and for the badge of the tray and taskbar
 * icons, gathers the choices in fields and slider models, and sends them to the host on `save`.
 * `initialize` registers the subviews and `render` draws those that exist by then; the auto-launch
 * checkbox joins when the host has answered. The badge settings appear only if the version check
 * passes and the host returns a style for at least one icon.
 */
import { BadgeInfoType, type BadgeStyle } from '../../../shared/records';
import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { RadioComponent, RadioInputModel } from '../../components/controls/radio';
import { SliderRangeModel } from '../../components/controls/slider';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { hostIpcHelpers } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { showSavingError } from '../saveSettings';
import { BadgeSettingsView } from './BadgeSettingsView';
import { BADGE_ICONS, type BadgeIcon } from './badgeIcons';
import template from './SettingsOperationSystemView.hbs';

const SMALLEST_BADGE_PERCENT = 40;

const BADGE_SOURCES = [
  { title: 'system-settings-badge-count-info-type-unread-count', value: BadgeInfoType.UnreadMessages },
  { title: 'system-settings-badge-count-info-type-unread-chats', value: BadgeInfoType.UnreadChats },
];

interface SizedBadge {
  icon: BadgeIcon;
  style: BadgeStyle;
  size: SliderRangeModel;
}

/**
 * The host keeps a fraction and the slider a percentage. Rounding is needed because 0.55 * 100
 * gives 55.00000000000001 in floating point.
 */
const toPercent = ({ badgeSize }: BadgeStyle) => Math.round(badgeSize * 100);

/** What the host keeps: the start with the system, and the unread badge of its icons. Nothing reaches it before `save`. */
@View({ tagName: 'ul', className: 'settings-list__background-list settings-section' })
export class SettingsOperationSystemView extends BaseView<undefined> {
  /**
   * What the host answered. `save` compares the checkbox with it.
   */
  declare private initialIsAutoLaunchEnabled: boolean;
  declare private isAutoLaunchEnabled: boolean;
  declare private isMissedChatsCounterAvailable: boolean;
  /** Of the icons that this system lets the host change. */
  declare private badges: SizedBadge[];
  /**
   * Set only when at least one icon has a badge. `save` returns before reading it when there is
   * none.
   */
  declare private badgeInfoType: BadgeInfoType;

  initialize(): void {
    this.initialIsAutoLaunchEnabled = false;
    this.isAutoLaunchEnabled = false;
    this.isMissedChatsCounterAvailable = compareAvailabilityFeatures(MIN_SERVER_VERSION.MISSED_CHATS_COUNTER);
    this.badges = [];
    void this.addAutoLaunch();
    if (!this.isMissedChatsCounterAvailable) return;
    for (const icon of ['tray', 'taskbar'] as const) this.addBadge(icon);
    if (this.badges.length > 0) this.addBadgeSource();
  }

  render(): this {
    const { isMissedChatsCounterAvailable } = this;
    // The names are copied before drawing, so the loop below runs over a fixed list.
    const names = [...(this.subviews as Map<string, unknown>).keys()];
    this.$el.html(template({ isMissedChatsCounterAvailable, icons: this.badges.map(({ icon }) => slotOf(icon)) }));
    for (const name of names) this.renderSubview(name);
    return this;
  }

  save(): void {
    // The host call takes no wanted value, so it may go out only when the choice differs. A box
    // ticked and then cleared again sends nothing.
    if (this.isAutoLaunchEnabled !== this.initialIsAutoLaunchEnabled) void toggleAutoLaunch();
    if (this.badges.length === 0) return;
    hostIpcHelpers.setBadgeInfoType({ type: this.badgeInfoType });
    eventBus.trigger(APP_EVENTS.APP_BADGE_INFO_TYPE_CHANGED);
    // Each icon is updated on its own, so a failure for the tray does not stop the taskbar. A
    // slider at 55 goes back as 0.55, and the rest of the style stays as it was read.
    for (const { icon, style, size } of this.badges) {
      BADGE_ICONS[icon]
        .updateStyle({ style: { ...style, badgeSize: size.value / 100 } })
        .catch((error) => log.error(`The badge of the ${icon} icon cannot be drawn`, error));
    }
  }

  private async addAutoLaunch(): Promise<void> {
    // A failed answer counts as "off" for both fields, so `save` leaves the host alone unless the
    // box is ticked.
    const isChecked = await hostIpcHelpers.getIsAutoLaunchEnabled().catch((error) => {
      log.error('Whether the application starts with the system is not known', error);
      return false;
    });
    this.initialIsAutoLaunchEnabled = isChecked;
    this.isAutoLaunchEnabled = isChecked;
    const viewValue = localizationManager.get('system-settings-auto-launch-checkbox-label');
    const checkbox = new CheckboxComponent({
      model: new CheckboxInputModel({ viewValue, value: 'auto-launch', isChecked }),
    });
    this.registerSubview('radio-auto-launch', checkbox);
    this.listenTo(checkbox, 'checked', (isOn: boolean) => {
      this.isAutoLaunchEnabled = isOn;
    });
    // If `render` ran before the host answered, its list of names lacked this one, so the checkbox
    // has to be drawn here.
    this.renderSubview('radio-auto-launch');
  }

  private addBadgeSource(): void {
    // A host with nothing stored gets the count of unread messages.
    this.badgeInfoType = hostIpcHelpers.getBadgeInfoType() ?? BadgeInfoType.UnreadMessages;
    const model = new RadioInputModel({
      items: BADGE_SOURCES,
      value: BADGE_SOURCES.find(({ value }) => value === this.badgeInfoType),
      displayFn: ({ title }) => localizationManager.get(title),
      compareWith: (one, other) => one.value === other.value,
    });
    const radio = new RadioComponent({ model });
    this.registerSubview('radio-badge-count-info-type', radio);
    this.listenTo(radio, 'selected', ({ value }: (typeof BADGE_SOURCES)[number]) => {
      this.badgeInfoType = value;
    });
  }

  private addBadge(icon: BadgeIcon): void {
    // These functions are taken off their object and called bare, so they must not rely on `this`.
    const { title, getStyle, getPreview, getDefaultStyle } = BADGE_ICONS[icon];
    const style = getStyle();
    // Without a style the icon gets no settings and no entry in `badges`, and so `save` passes it
    // by.
    if (!style) return;
    const size = new SliderRangeModel({
      value: toPercent(style),
      title: localizationManager.get('system-settings-badge-icon-size'),
      min: SMALLEST_BADGE_PERCENT,
    });
    const settings = new BadgeSettingsView({
      title: localizationManager.get(title),
      badgeIconSizeModel: size,
      // No percentage means an empty request, which leaves the size to the host. With 40 the
      // stored style is sent with `badgeSize` 0.4.
      onSelectIconSizeCallback: (percent) =>
        getPreview(percent === undefined ? {} : { style: { ...style, badgeSize: percent / 100 } }),
      // Only the size of the default style is used: it moves the slider, while the other parts of
      // the current style stay.
      onSetDefault: async () => toPercent(await getDefaultStyle()),
    });
    this.registerSubview(slotOf(icon), settings);
    // The view and this entry share one `size` model, which is how the slider's position reaches
    // `save`.
    this.badges.push({ icon, style, size });
  }
}

/**
 * Registration and the template both take the name from here, so they cannot drift apart: "tray"
 * gives "tray-badge-settings".
 */
const slotOf = (icon: BadgeIcon) => `${icon}-badge-settings`;

/**
 * Handles its own failure by logging it and telling the user, which lets `save` start it without
 * waiting.
 */
async function toggleAutoLaunch(): Promise<void> {
  try {
    await hostIpcHelpers.toggleAutoLaunch();
  } catch (error) {
    log.error('The start with the system cannot be changed', error);
    showSavingError();
  }
}
