/*
 * Shows a chat's media of one kind, loading it page by page as the end of the list comes into
 * view, and lets the user choose several items to act on. The collection of months drives the
 * drawing: a new month gets its own view, and each change of state updates the loader, the error,
 * the empty notice and the watch on the end. Choosing is a mode switched by toggleMultipleChoice,
 * with the chosen items in selectedCollection, which the item views and the toolbar share.
 */
import Backbone from 'backbone';
import { CONTEXT_MENU_POSITION, ContextMenuComponent, ContextMenuModel } from '../../../components/context-menu';
import { ToolbarComponent, ToolbarModel } from '../../../components/controls/toolbar';
import { isFocusLost, tabStops, takeFocus } from '../../../components/focus';
import { BaseView, claimKey, type KeyClaim, View } from '../../../components/view';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { CHAT_MEDIA_TYPES } from '../../../core/consts';
import { localizationManager } from '../../../core/i18n';
import type { MessageModel } from '../../../records/messages';
import { AudioPlaylist } from '../../audio/AudioPlaylist';
import type { MediaChat } from '../../MediaChat';
import { mediaLabels } from '../../mediaTexts';
import type { MediaKind } from '../mediaKinds';
import type { MediaGroupModel } from '../records/MediaGroupModel';
import { SharedChatsCollection } from '../records/SharedChatsCollection';
import { GroupMediaItemView } from './GroupMediaItemView';
import { GroupMediaListView } from './GroupMediaListView';
import template from './GroupMediaPanelView.hbs';
import { GroupMediaSelectItemView } from './GroupMediaSelectItemView';
import { selectionActions } from './selectionActions';
import './GroupMediaPanelView.css';

interface PanelOptions {
  chat: MediaChat;
  roomID: string;
  kind: MediaKind;
  /** Without month headings and menus, for choosing one item. */
  isShortVersion?: boolean;
}

/** All of one kind that a chat holds, by month, in the info panel's details. */
@View({ className: 'info-panel-settings__media-wrapper media-panel' })
export class GroupMediaPanelView extends BaseView<undefined, PanelOptions> {
  declare months: SharedChatsCollection;
  declare selectedCollection: Backbone.Collection<MessageModel>;
  declare private endWatcher: IntersectionObserver;
  /** Held for as long as the user is choosing. */
  declare private escapeKey?: KeyClaim;
  /** The frame's, which hides it for as long. */
  declare private actionButton?: HTMLElement;

  initialize(): void {
    const { roomID, kind } = this.options;
    this.months = new SharedChatsCollection(roomID, kind.mediaType);
    this.selectedCollection = new Backbone.Collection();
    this.endWatcher = new IntersectionObserver(
      (entries) => entries.at(-1)?.isIntersecting && this.months.fetchNextPage(),
    );
    this.listenTo(this.months, {
      add: this.handleAddSharedMedia,
      update: this.showState,
      'change:state': this.handleLoad,
    });
    // The actions on offer may depend on this setting, so the toolbar is built anew, but only
    // during choosing, when escapeKey is set.
    this.listenTo(this.options.chat, 'change:room.safeChat', () => this.escapeKey && this.showTools());
  }

  render(): this {
    this.el.innerHTML = template({ ...this.options, labels: mediaLabels() });
    // The template goes in first, since months are inserted into its container as they come.
    this.months.fetchNextPage();
    return this;
  }

  onActionBtnClick({ clientX, clientY }: JQuery.TriggeredEvent, $targetEl: JQuery): void {
    // Remembered so that focus can go back to it when choosing ends.
    this.actionButton = $targetEl[0];
    const select = {
      option: 'select',
      title: localizationManager.get('select'),
      icon: { iconType: 'check-circle-filled', iconNamespace: 'actions' },
      action: () => this.toggleMultipleChoice(true),
    };
    const place = { $targetEl, cursorPosition: { clientX, clientY }, position: CONTEXT_MENU_POSITION.BOTTOM };
    this.setSubview(
      'menu',
      new ContextMenuComponent({ model: new ContextMenuModel({ items: [select], ...place }) }).open(),
    );
  }

  remove(): this {
    this.escapeKey?.release();
    this.endWatcher.disconnect();
    this.selectedCollection.reset();
    // Removing the view ends its listening, so whatever release causes in the collection no longer
    // reaches it.
    super.remove();
    this.months.release();
    return this;
  }

  /**
   * Switches choosing on or off; Escape and a finished action come here with false. The chosen
   * items are dropped either way, so each round begins with none.
   */
  private toggleMultipleChoice(isOn: boolean): void {
    this.selectedCollection.reset();
    // The old claim goes before a new one is made, so switching on twice leaves one claim, not
    // two.
    this.escapeKey?.release();
    this.escapeKey = isOn ? claimKey('escape', 'mediaSelection', () => this.toggleMultipleChoice(false)) : undefined;
    // GroupMediaItemView looks for this class to decide whether a click chooses.
    this.$('.js-media-container').toggleClass('info-panel-media--select', isOn);
    this.showTools();
    // Focus is moved only if it was lost: to the panel's first tab stop when choosing begins, to
    // the action button when it ends.
    if (isFocusLost()) takeFocus(isOn ? tabStops(this.el)[0] : this.actionButton, { preventScroll: true });
  }

  /** What can be done with the chosen items, while the user is choosing. */
  private showTools(): void {
    const { chat, kind } = this.options;
    const { selectedCollection } = this;
    const resetSelected = () => this.toggleMultipleChoice(false);
    // The key claim doubles as the sign of the mode: without it there are no actions, so the
    // toolbar goes and its place is hidden.
    const items = this.escapeKey
      ? selectionActions(selectedCollection, { chat, mediaType: kind.mediaType, onDone: resetSelected })
      : [];
    this.removeSubview('toolbar');
    const $tools = this.$('.js-tools-panel').prop('hidden', items.length === 0);
    if (items.length > 0) {
      const getPluralValue = (count: number) => localizationManager.getPluralisation(kind.plural, count);
      const toolbar = new ToolbarComponent({
        model: new ToolbarModel({ items, selectedCollection, resetSelected, getPluralValue }),
      });
      this.setSubview('toolbar', toolbar);
      $tools.append(toolbar.render().el);
    }
    // Must come last, because showState asks whether a toolbar is there to decide if the action
    // button is hidden.
    this.showState();
  }

  private handleAddSharedMedia(model: MediaGroupModel, _months: unknown, { index = 0 }: { index?: number }): void {
    const { chat: chatModel, kind, isShortVersion } = this.options;
    const { months: collection, selectedCollection } = this;
    const Item = isShortVersion ? GroupMediaSelectItemView : GroupMediaItemView;
    const ofItems = {
      collection: collection as never,
      chatModel,
      selectedCollection,
      mediaType: kind.mediaType,
      isChatMedia: true,
    };
    // The view is made with the month's model and drawn at once, so that it is listening and has
    // its list before messages are added.
    const month = new GroupMediaListView({
      model,
      listClass: kind.listClass,
      createItem: (item) => new Item({ ...ofItems, model: item }),
    });
    // The id in the name gives each month a slot of its own among the subviews.
    this.setSubview(`month ${model.id}`, month);
    const months = this.$('.js-media-container')[0];
    // With months A and C on show, index 1 puts B before C; an index past the end appends.
    months?.insertBefore(month.render().el, months.children[index] ?? null);
    if (kind.mediaType === CHAT_MEDIA_TYPES.AUDIO) AudioPlaylist.appendAttachment(collection);
  }

  /** A new watch says at once whether the end is still in sight. After a failure the old one waits for its return. */
  private handleLoad(): void {
    const end = this.$('.js-list-end')[0] as HTMLElement;
    // A page that leaves the end in sight therefore brings the next one: idle starts a new watch,
    // the watch reports the end visible, and fetchNextPage runs again. It stops when the end is
    // pushed out of view or the state is no longer idle.
    if (this.months.state === 'idle') {
      this.endWatcher.disconnect();
      this.endWatcher.observe(end);
    }
    this.showState();
  }

  private showState(): void {
    const { state, length, totalCount } = this.months;
    this.$('.js-loader-container').prop('hidden', state !== 'loading');
    this.$('.js-error-container').prop('hidden', state !== 'failed');
    // The length counts months, not items. Emptiness is announced only once the state is complete,
    // so the notice does not flash up during the first load.
    this.$('.js-empty-container').prop('hidden', state !== 'complete' || length > 0);
    // The button is hidden when the total is 0 and while the toolbar is up; a total not yet known
    // does not hide it.
    const isHidden = totalCount === 0 || Boolean(this.getSubview('toolbar'));
    eventBus.trigger(APP_EVENTS.DETAILS_CHANGE_ACTION_BUTTON_STATE, isHidden);
  }
}
