/*
 * Lists the kinds of media a chat can hold, each with its count, and opens the panel of the kind
 * that was clicked. Counts come from a model of its own, whose change event redraws the numbers
 * without rendering the list again. A click, or an event on the group-media channel, is turned
 * into a kind through the data-media-type attribute, and the panel made for it is handed to the
 * callback from the options.
 */
import { BaseView, View } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { CHAT_MEDIA_TYPES, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import type { AnyChat } from '../../records/chats';
import type { MediaChat } from '../MediaChat';
import type { GroupMediaPanelView } from './list/GroupMediaPanelView';
import { MEDIA_KINDS, type MediaKind } from './mediaKinds';
import { SharedMediaCountersModel } from './records/SharedMediaCountersModel';
import template from './SharedMediaCountersView.hbs';
import './SharedMediaCountersView.css';

interface CountersOptions {
  roomID: string | null;
  chatModel: AnyChat;
  isUserProfile: boolean;
  showDetailsWrapper(title: string, view: GroupMediaPanelView, options: { hasActionButton: boolean }): void;
}

/**
 * Documents depend on a setting and links on the server's version; the other kinds are offered
 * unconditionally.
 */
function isOffered({ mediaType }: MediaKind): boolean {
  if (mediaType === CHAT_MEDIA_TYPES.NERLODOCUMENT) return Boolean(appStateManager.getNerloDocuments()?.enabled);
  return mediaType !== CHAT_MEDIA_TYPES.LINK || compareAvailabilityFeatures(MIN_SERVER_VERSION.SMART_LINK);
}

/** The info panel's entries for a chat's media. In a profile they open nothing: the profile passes the click on. */
@View({ tagName: 'ul', className: 'info-panel-settings__list media-counters' })
export class SharedMediaCountersView extends BaseView<undefined, CountersOptions> {
  /**
   * Only declared, since Backbone's constructor calls initialize before a subclass's own fields
   * are set up, and a real field would then overwrite the model.
   */
  declare private counters: SharedMediaCountersModel;
  declare private isRemoved?: boolean;

  initialize(): void {
    this.counters = new SharedMediaCountersModel(this.options.roomID ?? '');
    this.listenTo(this.counters, 'change', this.showCounts);
    // The same handler serves the channel, so the event's payload needs a target inside an entry,
    // as a click has.
    this.listenTo(channel('group-media'), APP_EVENTS.CHATS_MEDIA_OPEN, this.toggleSharedMedia);
  }

  render(): this {
    this.el.innerHTML = template({ kinds: MEDIA_KINDS.filter(isOffered) });
    // Fills in what the model has now; what reload brings arrives later through the change event.
    this.showCounts();
    this.counters.reload();
    eventBus.trigger(APP_EVENTS.CHATS_MEDIA_OPENED);
    return this;
  }

  @Event('click .js-media-link')
  async toggleSharedMedia({ target }: { target: Element }): Promise<void> {
    const { chatModel: chat, roomID, isUserProfile, showDetailsWrapper } = this.options;
    // Outside an entry this is Number(undefined), which is NaN and equals no mediaType, so no kind
    // is found.
    const clicked = Number(target.closest<HTMLElement>('[data-media-type]')?.dataset.mediaType);
    const kind = MEDIA_KINDS.find(({ mediaType }) => mediaType === clicked);
    if (isUserProfile || !kind || !roomID) return;
    const { GroupMediaPanelView } = await import('./list/GroupMediaPanelView');
    // The view may have been removed while the import was under way, and a panel should not open
    // from it then.
    if (this.isRemoved) return;
    const panel = new GroupMediaPanelView({ chat: chat as MediaChat, roomID, kind });
    showDetailsWrapper(localizationManager.get(kind.title), panel, { hasActionButton: true });
  }

  remove(): this {
    this.isRemoved = true;
    this.counters.release();
    return super.remove();
  }

  private showCounts(): void {
    // Runs over kinds that are not offered too; their selector matches nothing, and jQuery then
    // does nothing.
    for (const { name } of MEDIA_KINDS) {
      this.$(`.info-panel-settings__item--${name} .js-media-count`).text(this.counters.get(`${name}Count`) ?? '');
    }
  }
}
