/*
 * Draws the section menu and keeps its message and call dots in step with the shared missed
 * counters and the call events. Events and counter changes end in setDots(), which stores the
 * state and paints it; render() paints the stored state again onto new markup and asks the server
 * for fresh counts. While a call rings, `isCalling` holds the missed-call dot still. When the
 * ringing ends, the flag is cleared and the counts are fetched again to decide.
 */
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { PAGE_NAMES, USER_TYPES } from '../../core/consts';
import { Event } from '../../core/mvc';
import { type MissedCountersModel, missedCounters } from '../../records/chats';
import { frameTexts } from '../frameTexts';
import template from './SidebarMenuView.hbs';
import './SidebarMenuView.css';

const ACTIVE = 'sidebar-menu__item--active';
const MISSED = 'sidebar-menu__item--notification__missed';
const CONFERENCE_GOES_ON = 'sidebar-menu__item--notification__conference-call';

/**
 * Built anew for each render, so that a change of language or user type shows in the labels and
 * the list.
 */
function menuItems() {
  const { t } = frameTexts();
  const chats = {
    name: PAGE_NAMES.CHATS,
    title: 'layout-chats',
    icon: 'chat',
    activeIcon: 'chat',
    dot: { id: 'message-notification', label: t('has-unread') },
  };
  const calls = {
    name: PAGE_NAMES.CALLS,
    title: 'layout-calls',
    icon: 'calls',
    activeIcon: 'calls',
    dot: { id: 'call-notification', label: t('has-missed-calls') },
  };
  const contacts = {
    name: PAGE_NAMES.CONTACTS,
    title: 'layout-contacts',
    icon: 'contacts',
    activeIcon: 'contacts-no-active',
  };
  // For an external user there is no `#call-notification` element; setDots() still stores the call
  // state, and its jQuery calls find nothing to change.
  return loginUserManager.getUserType() === USER_TYPES.EXTERNAL ? [chats] : [chats, calls, contacts];
}

/** The dots' state lives in the view, not in the markup, so that it outlives a render. */
@View()
export class SidebarMenuView extends BaseView<undefined, { activeTab?: string }> {
  declare activeTab: string;
  declare isCalling: boolean;
  declare missedModel: MissedCountersModel;
  declare private dots: { missedMessages: boolean; missedCalls: boolean; conferenceGoesOn: boolean };

  initialize(): void {
    this.activeTab = this.options.activeTab ?? '';
    // The flag and the dots have to be set before checkMissed() below, which reads the one and
    // writes the other.
    this.isCalling = false;
    this.dots = { missedMessages: false, missedCalls: false, conferenceGoesOn: false };
    this.missedModel = missedCounters;
    // Takes over the counts the shared model already holds, without waiting for the fetch in
    // render().
    this.checkMissed(this.missedModel);

    // "sync" too: after a call the counts may come back unchanged, while the dot was held still.
    this.listenTo(this.missedModel, 'change sync', this.checkMissed);
    this.listenTo(eventBus, APP_EVENTS.INCOMING_CALL, this.showIncomingCall);
    this.listenTo(eventBus, APP_EVENTS.SIDEBAR_CALL_NOTIFICATION_HIDE, this.hideIncomingCall);
    // Another device has taken or refused the call: it rings here no longer.
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_ANSWER_MINE_ANOTHER, this.endRinging);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_REJECT_MINE_ANOTHER, this.endRinging);
    this.listenTo(eventBus, APP_EVENTS.CONFERENCE_REJECT_MINE, this.hideConferenceCall);
    this.listenTo(eventBus, APP_EVENTS.NEW_MISSED_MESSAGE, () => this.onMessageMissed(true));
    this.listenTo(eventBus, APP_EVENTS.MISSED_CALL, this.onCallMissed);
  }

  render(): this {
    this.$el.html(template({ items: menuItems(), label: frameTexts().t('sections') }));
    // No changes are passed: this paints the stored dots onto the new markup.
    this.setDots({});
    this.setActiveTab();
    this.getMissedInfo();
    return this;
  }

  setActiveTab(tab?: string): void {
    // A call without a tab marks the current one again, as render() needs after replacing the
    // items.
    if (tab) this.activeTab = tab;
    for (const item of this.$('.sidebar-menu__item')) {
      const isActive = item.classList.contains(`sidebar-menu__item--${this.activeTab}`);
      item.classList.toggle(ACTIVE, isActive);
      item.querySelector('a')?.setAttribute('aria-current', isActive ? 'page' : 'false');
    }
    // Sent on each call, also when the tab is the same as before.
    channel('chats-channel').trigger(APP_EVENTS.TAB_READY);
  }

  @Event('click .js-nav-link')
  onNavLinkClick(): void {
    channel('search-channel').request(APP_EVENTS.HEADER_SEARCH_FINISH);
  }

  showIncomingCall(): void {
    this.isCalling = true;
  }

  hideIncomingCall(): void {
    this.setDots({ conferenceGoesOn: false });
    this.endRinging();
  }

  hideConferenceCall(): void {
    // The order matters: hideIncomingCall() clears the conference mark, so it has to be set
    // afterwards.
    this.hideIncomingCall();
    this.setDots({ conferenceGoesOn: true });
  }

  onMessageMissed(show: boolean): void {
    this.setDots({ missedMessages: Boolean(show) });
  }

  /** A ringing call counts as missed on the server until it is answered. */
  onCallMissed(show: boolean): void {
    // Skipped, not postponed: a value that comes during ringing is dropped, and the fetch in
    // endRinging() brings it back.
    if (!this.isCalling) this.setDots({ missedCalls: Boolean(show) });
  }

  checkMissed(counters: MissedCountersModel): void {
    // A count becomes a plain yes or no: 2 shows the dot, while 0 or a missing count hides it.
    this.onMessageMissed(Boolean(counters.get('messageCount')));
    this.onCallMissed(Boolean(counters.get('conferenceCount')));
  }

  getMissedInfo(): void {
    this.missedModel.fetch();
  }

  private endRinging(): void {
    // Cleared before the fetch, so that its answer is no longer held back. With a count of 1 both
    // during and after the ringing, "sync" then brings the dot.
    this.isCalling = false;
    this.getMissedInfo();
  }

  private setDots(changes: Partial<SidebarMenuView['dots']>): void {
    // Object.assign() changes `this.dots` itself and returns it, so flags not named in `changes`
    // keep their values and are painted too.
    const { missedMessages, missedCalls, conferenceGoesOn } = Object.assign(this.dots, changes);
    this.$('#message-notification').toggleClass(MISSED, missedMessages);
    this.$('#call-notification').toggleClass(MISSED, missedCalls).toggleClass(CONFERENCE_GOES_ON, conferenceGoesOn);
  }
}
