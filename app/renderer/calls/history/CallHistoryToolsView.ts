import type Backbone from 'backbone';
import { BaseView, claimKey, type KeyClaim, View } from '../../components/view';
import { ask, type Ending, untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CHAT_TYPES, MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { Event } from '../../core/mvc';
import type { CallHistoryChatModel } from '../../records/calls';
import { showDeletionFailure } from '../../records/chats';
import { CallHistoryService, idQuery } from '../deleting/callHistoryService';
import { ConferenceInformationModal } from '../statistics/ConferenceInformationModal';
import type { ConferenceHistoryItemModel } from './ConferenceHistoryItemModel';
import template from './callHistoryToolsTemplate.hbs';
import { callToolsTranslations } from './callToolsTranslations';

/** The actions on the selected calls of a chat. */
@View({ tagName: 'ul', className: 'message-tools' })
export class CallHistoryToolsView extends BaseView<undefined, { chat: CallHistoryChatModel }> {
  declare collection: Backbone.Collection<ConferenceHistoryItemModel>;
  declare private escape?: KeyClaim;
  declare private holdReload: (isNeeded: boolean) => void;

  initialize(): void {
    this.holdReload = pageReload.createHold();
    this.listenTo(this.collection, 'update reset', this.render);
  }

  render(): this {
    const { t } = callToolsTranslations();
    const { length: count } = this.collection;
    this.followEscape();
    this.holdReload(count > 0);
    this.$el.html(
      count === 0
        ? ''
        : template({
            count: t('selected-plural-call-tools', { count }),
            cancel: t('cancel-action-call-tools'),
            information: t('information-call-tools'),
            delete: t('delete-call-tools'),
            hasInformation: this.checkConferenceInformationToolsAvailable(),
          }),
    );
    return this;
  }

  checkConferenceInformationToolsAvailable(): boolean {
    const [call] = this.collection.models;
    return (
      compareAvailabilityFeatures(MIN_SERVER_VERSION.CONFERENCE_STATISTICS) &&
      this.collection.length === 1 &&
      // The call's own end: the user may have left before the others.
      Boolean(call?.get('ended')) &&
      this.options.chat.get('chatType') !== CHAT_TYPES.PRIVATE
    );
  }

  @Event('click .js-info')
  showInformationSelection(): void {
    const [call] = this.collection.models;
    const container = document.getElementById('main-modal');
    if (!call || !container) return;
    const name = 'conference-information-modal';
    const props = {
      roomId: this.options.chat.roomID ?? '',
      conferenceId: String(call.id),
      onClose: () => this.removeComponentSubview(name),
    };
    this.addComponentSubview(name, { component: ConferenceInformationModal, props, container });
  }

  @Event('click .js-delete')
  async deleteSelection(): Promise<void> {
    const { t } = callToolsTranslations();
    const { length: count } = this.collection;
    const isSure = ask({
      title: t('confirmation-delete-calls-plural-call-tools', { count }),
      message: t('confirmation-delete-calls-in-history-plural-call-tools', { count }),
      answers: [{ title: t('yes-call-tools'), isDanger: true }],
      cancelBtn: t('cancel-call-tools'),
      until: [untilEvent(this, 'remove'), untilEmpty(this.collection)],
    });
    // On top of the question: the key ends both.
    this.escape?.release();
    this.escape = undefined;
    this.followEscape();
    if (await isSure) this.sendDeletion();
  }

  @Event('click .js-cancel')
  cancelSelection(): void {
    const calls = [...this.collection.models];
    this.collection.reset();
    for (const call of calls) call.set({ selected: false });
  }

  remove(options?: unknown): this {
    this.escape?.release();
    this.holdReload(false);
    return super.remove(options);
  }

  /** Another device may have deleted some or all of them while the question was open. */
  private sendDeletion(): void {
    const { roomID } = this.options.chat;
    const ids = this.collection.models.map((call) => String(call.id));
    const refresh = () => channel('calls-channel').trigger(APP_EVENTS.CALL_UPDATE_ITEM, roomID);
    if (ids.length > 0) CallHistoryService.deleteConference(idQuery(ids), refresh, showDeletionFailure);
    this.cancelSelection();
  }

  private followEscape(): void {
    if (this.collection.length > 0) {
      this.escape ??= claimKey('escape', 'callHistoryTools', () => this.cancelSelection());
      return;
    }
    this.escape?.release();
    this.escape = undefined;
  }
}

/** Another device may delete the last of them. */
const untilEmpty =
  (calls: Backbone.Collection): Ending =>
  (close) =>
    untilEvent(calls, 'update reset')(() => calls.length === 0 && close());
