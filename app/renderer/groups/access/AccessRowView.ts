/*
 * Shows one way into a chat as a row that acts as a button and opens a context menu. Subclasses
 * supply the data: describe() gives what the row displays, getActions() the texts and the removal
 * for the menu. Mouse and keyboard both go through handleClick, which thins out quick repeats
 * before openMenu builds the menu. The items are put together at each opening, so they follow the
 * user's current rights.
 */
import {
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  type ContextMenuItem,
  ContextMenuModel,
  pointerOf,
} from '../../components/context-menu';
import { BaseView } from '../../components/view';
import { getInvitationByLinkText } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { AnyChat } from '../../records/chats';
import { isViewerGuest } from '../rows/memberTexts';
import template from './accessRow.hbs';
import { copyText } from './copyText';
import './access.css';

const CLICK_PAUSE_MS = 200;

export interface AccessRow {
  icon: string;
  value: string | number;
  status: string;
  /** Behind the status, or whole on a line of its own. */
  phone?: string;
  /** Stands for the status in a narrow window. */
  shortStatus: string;
  /**
   * Optional, like the phone; the template gets the whole object as it is.
   */
  hint?: string;
}

export interface AccessActions {
  /** Ends the names of the menu's options. */
  subject: 'link' | 'number';
  /**
   * Localization keys for the titles of the copy and remove items.
   */
  copyKey: string;
  removeKey: string;
  /**
   * What the copy item puts on the clipboard.
   */
  text: string;
  remove(): unknown;
}

/** One way into a chat, as a row of the info panel with its menu. */
export abstract class AccessRowView<Options = unknown> extends BaseView<AnyChat, Options> {
  /**
   * With `declare` these are types only. A plain field could be initialized after the base
   * constructor has run and wipe out what was set by then.
   */
  declare private pauseTimer?: number;
  declare private lateClick?: JQuery.TriggeredEvent;

  /**
   * Undefined means there is nothing to offer, and then no menu opens either.
   */
  protected abstract describe(): AccessRow | undefined;

  protected abstract getActions(): AccessActions;

  initialize(): void {
    // The element is not a native button, so it needs the role, a place in the Tab order and the
    // key handling below.
    this.$el.attr({ role: 'button', tabindex: 0, 'aria-haspopup': 'menu' });
    // What it offers depends on the user's role.
    this.listenTo(this.model, 'change:room.userStatus', () => this.removeSubview('menu'));
    this.$el.on('click contextmenu', (event) => this.handleClick(event));
    this.$el.on('keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      // Keeps the key from handlers further up, which could take Enter or Space for their own.
      event.stopPropagation();
      this.handleClick(event);
    });
  }

  render(): this {
    this.$el.html(template(this.describe()));
    return this;
  }

  remove(options?: unknown): this {
    // A click still waiting would otherwise open a menu for a row that is gone.
    clearTimeout(this.pauseTimer);
    return super.remove(options);
  }

  /** The first of quick clicks opens the menu at once, and the last one once more. */
  private handleClick(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    // No timer means no pause is running. Clicks at 0, 100 and 150 ms open the menu at 0 and again
    // at 350, with the event of the last one, because each click starts the 200 ms anew.
    if (this.pauseTimer === undefined) this.openMenu(event);
    else this.lateClick = event;
    clearTimeout(this.pauseTimer);
    this.pauseTimer = window.setTimeout(() => {
      if (this.lateClick) this.openMenu(this.lateClick);
      // Both are cleared together, so that the next click counts as a first one again.
      this.pauseTimer = this.lateClick = undefined;
    }, CLICK_PAUSE_MS);
  }

  private openMenu(event: JQuery.TriggeredEvent): void {
    if (!this.describe()) return;
    const model = new ContextMenuModel({
      items: this.getItems(),
      $targetEl: this.$el,
      ...pointerOf(event),
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    // The menu is kept under one name, so the former one has to go before the new one takes its
    // place.
    this.removeSubview('menu');
    this.setSubview('menu', new ContextMenuComponent({ model }).open());
  }

  private getItems(): ContextMenuItem[] {
    const { subject, copyKey, removeKey, text, remove } = this.getActions();
    const copy = {
      option: `js-copy-${subject}`,
      title: localizationManager.get(copyKey),
      icon: { iconType: 'copy', iconNamespace: 'dropMenu' },
      action: () => copyText(text, this.el),
    };
    const invite = {
      option: `js-copy-${subject}-invitation`,
      title: localizationManager.get('link-context-menu-item-copy-invitation'),
      icon: { iconType: 'copy-invite', iconNamespace: 'actions' },
      action: () => copyText(getInvitationByLinkText(this.model), this.el),
    };
    const removal = {
      option: `js-remove-${subject}`,
      title: localizationManager.get(removeKey),
      icon: { iconType: 'delete', iconNamespace: 'dropMenu' },
      action: remove,
      isDanger: true,
    };
    // Guests are checked first and get the copy item alone, whatever hasAdmin() says. Others may
    // copy the invitation too, and removal is added only when hasAdmin() is true.
    if (isViewerGuest()) return [copy];
    return this.model.hasAdmin() ? [copy, invite, removal] : [copy, invite];
  }
}
