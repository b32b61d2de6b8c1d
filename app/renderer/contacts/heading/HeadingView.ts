/*
 * Draws the bar over a chat and keeps it in step with the chat's record, the day and the info
 * panel. A render lays down the template, lets the subclass add its tools, then fills in the chat
 * and the panel switch. Later changes repeat just one of those last two steps, so the tools stay
 * in place.
 */
import { BaseView, redrawEachDay, type ShownView } from '../../components/view';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { type AnyChat, toggleChatInfoPanel } from '../../records/chats';
import { showChatAvatar } from '../rows/chatAvatar';
import { chatKindIcon } from '../rows/chatKindIcon';
import template from './HeadingView.hbs';
import './HeadingView.css';

/** The bar above a chat's messages or calls: who it is, and a row of tools to which each kind adds its own. */
export abstract class HeadingView<Chat extends AnyChat, Options = unknown> extends BaseView<Chat, Options> {
  initialize(): void {
    this.listenTo(
      this.model,
      'change:user change:userDetail change:room change:isReadOnly change:isMuted',
      this.showChat,
    );
    // One constant names both this event and the request on app-channel. The event is merely the
    // cue; the handler then asks for the state itself.
    this.listenTo(eventBus, APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST, this.handleInfoPanelStateChange);
    redrawEachDay(this, () => this.showChat());
  }

  render(): this {
    this.removeSubviews();
    this.$el.html(template({}));
    this.addTools();
    this.showChat();
    this.handleInfoPanelStateChange();
    return this;
  }

  @Event('click .js-info-panel-switch')
  toggleInfoPanel(): void {
    toggleChatInfoPanel();
  }

  protected abstract addTools(): void;

  /** Before those that are there. */
  protected addTool(name: string, tool: ShownView): void {
    this.registerSubview(name, tool);
    tool.render();
    // Prepending puts the tool added last in front: adding A, then B gives B, A.
    this.$('.heading-tools').prepend(tool.el);
  }

  protected showChat(): void {
    const [avatar] = this.$('.js-heading-avatar');
    // A change of the record or a new day may come before the first render, when there is no
    // markup to fill.
    if (!avatar) return;
    const { title, description } = this.model.getChatInfo();
    showChatAvatar(avatar, this.model);
    // A null title removes the attribute, where an empty string would leave it there without a
    // value.
    this.$('.js-heading-name')
      .text(title ?? '')
      .attr('data-melbo-title', title ?? null);
    this.$('.js-heading-guest').text(this.model.isWithGuest() ? localizationManager.get('user-external') : '');
    this.$('.js-heading-desc').text(description ?? '');
    this.$('.js-heading-kind').html(chatKindIcon(this.model));
  }

  private handleInfoPanelStateChange(): void {
    const state = channel('app-channel').request(APP_EVENTS.APP_INFO_PANEL_STATE_REQUEST);
    // A missing state, or one without `closed`, counts as open.
    const isOpen = !state?.get('closed');
    this.$('.js-info-panel-switch')
      .toggleClass('heading-tools__link--active', isOpen)
      .attr('aria-expanded', String(isOpen));
  }
}
