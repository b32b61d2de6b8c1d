/*
 * Draws one chat of the calls list as a row and turns clicks on it into opening, ticking or
 * deleting. A render asks `callOf` for the chat's call, works out its status and hands both to the
 * texts, the duration and the call control; a change of the model or its 'change:call' starts it
 * again. A tick is kept twice, as `selected` on the model and as membership of the selection
 * shared with the list. Opening and deleting are only asked for here, and the list carries them
 * out.
 */
import type Backbone from 'backbone';
import { CONTEXT_MENU_WIDTH, ContextMenuComponent, ContextMenuModel, pointerOf } from '../../components/context-menu';
import type { Popup } from '../../components/popup';
import { copiesOf, fill, View } from '../../components/view';
import { ListedChatView } from '../../contacts';
import { APP_EVENTS, channel } from '../../core/bus';
import { clockDuration } from '../../core/formats';
import { Event } from '../../core/mvc';
import {
  type ActiveConferenceStatus,
  activeConferenceStatus,
  type CallHistoryChatModel,
  getCallManager,
} from '../../records/calls';
import { ExternalCallDeleteModalView } from '../deleting/ExternalCallDeleteModalView';
import { CallControlWidgetView } from '../row-control/CallControlWidgetView';
import { lastCallLine, runningCallLine } from './callLine';
import callsListItemTemplate from './callsListItemTemplate.hbs';
import { callsListItemTranslations } from './callsListItemTranslations';
import callsRowLine from './callsRowLine.hbs';
import './CallsListItemView.css';

interface RowOptions {
  state: Backbone.Model<{ hasPanelSelected?: boolean }>;
  selectedCallsCollection: Backbone.Collection<CallHistoryChatModel>;
  /** The chat's call: a running one, or one that has just ended. */
  callOf(chat: CallHistoryChatModel): Backbone.Model | undefined;
  onDeleteCalls(chats: CallHistoryChatModel[]): void;
  /** Menus and dialogs belong to the list: a row goes as soon as it is out of sight. */
  showPopup(popup: Popup): void;
}

const copyParts = copiesOf(callsListItemTemplate);

/**
 * Stands in when `callOf` still has a call but no active status is left: the line then says that
 * the call has ended, and the call control stays hidden, as neither `isTalking` nor `canJoin` is
 * set.
 */
const ENDED: Partial<ActiveConferenceStatus> = { isFinishing: true };

/** One chat of the calls list, with its last or its running call. */
@View({ tagName: 'li', className: 'contacts-list__item calls-list__item' })
export class CallsListItemView extends ListedChatView<CallHistoryChatModel, RowOptions> {
  declare private heardRoomID?: string | null;

  initialize(): void {
    this.listenTo(this.model, 'change change:call', this.render);
    this.listenTo(this.options.state, 'change:hasPanelSelected', this.toggleSelected);
  }

  render(): this {
    // The parts are copied in once. Later renders change them in place, so the call control inside
    // survives the many changes of the model.
    if (!this.el.hasChildNodes()) this.el.replaceChildren(copyParts());
    const conference = this.options.callOf(this.model);
    const call = conference && (activeConferenceStatus(this.model.roomID) ?? ENDED);
    this.showTexts(call);
    this.showDuration(conference);
    this.showCallControl(conference, call);
    this.toggleSelected();
    return this;
  }

  @Event('click')
  openCallsHistory(): void {
    // While rows are being selected, a click ticks. Otherwise it asks to open the chat, unless its
    // history is open already.
    if (this.options.state.get('hasPanelSelected')) this.toggleItem();
    else if (!this.model.get('isActive')) channel('calls-channel').trigger(APP_EVENTS.CALL_SELECT_REQUEST, this.model);
  }

  @Event('contextmenu')
  showContextMenu(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const { t } = callsListItemTranslations();
    const model = new ContextMenuModel({
      items: [
        {
          option: 'select',
          title: t('call-item-context-menu-select'),
          icon: { iconType: 'select', iconNamespace: 'dropMenu' },
          action: () => this.toggleItem(),
        },
        {
          option: 'delete',
          title: t('remove-call-item'),
          icon: { iconType: 'delete', iconNamespace: 'dropMenu' },
          isDanger: true,
          action: () => this.onDeleteCall(),
        },
      ],
      $targetEl: this.$el,
      ...pointerOf(event),
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    this.options.showPopup(new ContextMenuComponent({ model }));
  }

  /** With several rows selected it means those, whichever was clicked. The rows stay until the server names them. */
  onDeleteCall(): void {
    // Both functions are called without their object, so the list must hand in ones that do not
    // rely on `this`, such as arrow functions.
    const { selectedCallsCollection: selection, onDeleteCalls, showPopup } = this.options;
    // A single tick does not count: with only A ticked and the menu opened on B, B alone is
    // deleted. With A and C ticked, the same menu means A and C.
    const selectedCallsCollection = selection.length > 1 ? selection : [this.model];
    showPopup(new ExternalCallDeleteModalView({ selectedCallsCollection, onDeleteCalls }));
  }

  protected get isSelected(): boolean {
    return Boolean(this.model.get('selected'));
  }

  protected get checkboxValue(): string {
    return 'select-call-item';
  }

  protected toggleItem(): void {
    // The attribute draws this row's checkbox, and the selection's 'update' tells the list. Both
    // must change together, or the row and the delete dialog would disagree.
    const selected = !this.isSelected;
    this.model.set({ selected });
    if (selected) this.options.selectedCallsCollection.add(this.model);
    else this.options.selectedCallsCollection.remove(this.model);
  }

  protected open(): void {
    this.openCallsHistory();
  }

  private showTexts(call: Partial<ActiveConferenceStatus> | undefined): void {
    const { name, lastUpdate, lastConference, missedCount } = this.model.toJSON();
    const count = Number(missedCount) || 0;
    this.showHead({ title: name, timestamp: lastUpdate, hasCall: Boolean(call) });
    fill(this.part('.js-last-call'), callsRowLine(call ? runningCallLine(call) : (lastCallLine(lastConference) ?? {})));
    const notice = this.part('.js-notice');
    notice.textContent = count > 0 ? String(count) : '';
    notice.ariaLabel = count > 0 ? callsListItemTranslations().t('missed-calls-count', { count }) : null;
    notice.classList.toggle('calls-list__notice', count > 0);
  }

  private showDuration(conference: Backbone.Model | undefined): void {
    const roomID = conference && this.model.roomID;
    const show = (durationMs: number | null) =>
      this.$('.js-conference-duration').text(durationMs === null ? '' : clockDuration(durationMs));
    // Renders are frequent, so the listener is exchanged only when the room changes or the call
    // comes or goes. Without a call `roomID` is undefined, which ends the listening.
    if (this.heardRoomID !== roomID) {
      this.stopListening(channel('conference-channel'));
      if (roomID) this.listenTo(channel('conference-channel'), `${roomID}:conference:duration`, show);
      this.heardRoomID = roomID;
    }
    // Shows the present duration at once instead of waiting for the next event; null empties the
    // text.
    if (conference) show((conference as { duration?(): number | null }).duration?.() ?? null);
  }

  private showCallControl(
    conference: Backbone.Model | undefined,
    call: Partial<ActiveConferenceStatus> | undefined,
  ): void {
    const holder = this.part('.js-call-control');
    holder.hidden = !(call?.isTalking || call?.canJoin);
    if (holder.hidden) {
      this.removeSubview('call');
      return;
    }
    // Someone already in this call is never busy here. With `canJoin` set, `isTalking` unset and
    // `canCall` false, the control is shown but marked as disabled.
    const isBusy = !call?.isTalking && !getCallManager().canCall(this.model.roomID);
    holder.classList.toggle('calls-list__call-control--disabled', isBusy);
    // The cast holds because `ENDED` has left above: what remains came from
    // `activeConferenceStatus`.
    const activeConference = call as ActiveConferenceStatus;
    const present = this.getSubview<CallControlWidgetView>('call');
    // An existing control is told of the new state rather than built anew with each render.
    if (present) {
      present.handleConferenceChange(conference, activeConference);
      return;
    }
    const el = holder.appendChild(document.createElement('div'));
    const control = new CallControlWidgetView({ el, model: this.model, conference, activeConference });
    this.setSubview('call', control);
    control.render();
  }

  private toggleSelected(): void {
    this.showCheckbox(Boolean(this.options.state.get('hasPanelSelected')));
  }
}
