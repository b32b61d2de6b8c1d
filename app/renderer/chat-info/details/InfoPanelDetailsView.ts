import { currentWish, giveBack, keyboardHolder, takeFocus, type Wish } from '../../components/focus';
import { BaseView, claimKey, type KeyClaim, View } from '../../components/view';
import type { Ending } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { createI18nModule } from '../../core/i18n';
import { Event } from '../../core/mvc';
import infoPanelDetailsHeaderTemplate from './infoPanelDetailsHeaderTemplate.hbs';
import './InfoPanelDetailsView.css';

/** The slide starts after the content is in place, and the content goes after the slide has started. */
const SLIDE_DELAY_MS = 100;

const frameTexts = createI18nModule({ actions: { ru: 'Действия', en: 'Actions' } });

export interface DetailsContent {
  el: Element;
  render(): unknown;
  remove(): unknown;
  onActionBtnClick?(event: JQuery.TriggeredEvent, button: JQuery): void;
}

interface FrameOptions {
  hasActionButton?: boolean;
  /** The frame closes by itself when this has gone. */
  until?: Ending;
}

export type ShowDetails = (title: string, view: DetailsContent, options?: FrameOptions) => void;

/** Slides over the info panel with the details of one of its sections, and owns the view that shows them. */
@View({ className: 'info-panel-details' })
export class InfoPanelDetailsView extends BaseView<undefined, { onDetailsInfoWrapperRemove?(): void }> {
  declare isOpen: boolean;
  declare private timer?: number;
  declare private opener?: Element | null;
  declare private escape?: KeyClaim;
  /** Since they asked for what slides in. */
  declare private wish?: Wish;
  declare private stopFollowing?: () => void;

  initialize(): void {
    this.isOpen = false;
    this.listenTo(eventBus, APP_EVENTS.DETAILS_CHANGE_PANEL_TITLE, this.setTitle);
    this.listenTo(eventBus, APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE, this.setActionButtonHidden);
  }

  render(): this {
    this.$el.html(infoPanelDetailsHeaderTemplate({ actionsLabel: frameTexts().t('actions') }));
    return this;
  }

  /** In an open frame it takes the place of what is there: a profile's section is asked for whatever the panel shows. */
  renderSubviewTemplate(...[title, view, options]: Parameters<ShowDetails>): void {
    this.setTitle(title);
    this.setActionButtonHidden(!options?.hasActionButton);
    this.removeContent();
    this.stopFollowing = options?.until?.(() => this.handleInfoPanelStateChange());
    this.registerSubview('content', view);
    this.$('.js-subview-container').append(view.el);
    view.render();
    this.wish = currentWish();
    this.later(() => this.slide(true));
  }

  @Event('click .js-panel-back')
  handleInfoPanelStateChange(): void {
    this.slide(false);
    this.later(() => {
      this.options.onDetailsInfoWrapperRemove?.();
      this.removeContent();
      this.setTitle('');
      this.setActionButtonHidden(false);
    });
  }

  @Event('click .js-action-button')
  handleActionClick(event: JQuery.TriggeredEvent): void {
    this.getSubview<DetailsContent>('content')?.onActionBtnClick?.(event, this.$('.js-action-button'));
  }

  remove(): this {
    clearTimeout(this.timer);
    this.escape?.release();
    this.stopFollowing?.();
    return super.remove();
  }

  private removeContent(): void {
    this.stopFollowing?.();
    this.stopFollowing = undefined;
    this.removeSubviews();
  }

  private slide(isOpen: boolean): void {
    const hadFocus = this.el.contains(document.activeElement);
    this.isOpen = isOpen;
    this.escape?.release();
    this.escape = isOpen ? claimKey('escape', `details-${this.cid}`, (event) => this.handleEscape(event)) : undefined;
    this.$el.toggleClass('info-panel-details--open', isOpen);
    if (isOpen && !hadFocus) {
      this.opener = keyboardHolder();
      takeFocus(this.$('.js-panel-back')[0], { wish: this.wish, preventScroll: true });
    } else if (!isOpen && hadFocus) giveBack(this.opener);
  }

  private handleEscape(event: KeyboardEvent): void {
    const isSeen = this.el.checkVisibility();
    this.handleInfoPanelStateChange();
    // While the panel is hidden, the key was meant for what lies beneath.
    if (!isSeen) appStateManager.handleKeyPressed(event);
  }

  /** One step waits at most: the emptying after a quick "back" must not take the next content. */
  private later(step: () => void): void {
    clearTimeout(this.timer);
    this.timer = window.setTimeout(step, SLIDE_DELAY_MS);
  }

  private setTitle(title: string): void {
    this.$('.js-panel-name').first().text(title);
  }

  private setActionButtonHidden(isHidden: boolean): void {
    this.$('.js-action-button').first().prop('hidden', isHidden);
  }
}
