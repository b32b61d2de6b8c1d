import type Backbone from 'backbone';
import { BaseView, fill, View } from '../../components/view';
import { CALL_MEDIA_TYPES, conferenceStatus } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { Event } from '../../core/mvc';
import type { ConferenceHistoryItemModel } from './ConferenceHistoryItemModel';
import { callHistoryItemTexts } from './callHistoryItemTexts';
import template from './callHistoryListItemTemplate.hbs';

type Row = ReturnType<ConferenceHistoryItemModel['toJSON']>;

function statusOf({ missed, incoming }: Row): string {
  const { t } = callHistoryItemTexts();
  if (missed) return t(incoming ? 'missed-call-history-item' : 'busy-call-history-item');
  return t(incoming ? 'incoming-call-history-item' : 'outgoing-call-history-item');
}

/** One call of a chat. A click selects it. */
@View({ tagName: 'li', className: 'calls-history-list__item' })
export class CallHistoryListItemView extends BaseView<
  ConferenceHistoryItemModel,
  { selectedCallCollection: Backbone.Collection<ConferenceHistoryItemModel> }
> {
  initialize(): void {
    this.$el.attr({ role: 'option', tabindex: -1 });
    this.listenTo(this.model, 'change', this.render);
  }

  render(): this {
    const row = this.model.toJSON();
    const isRunning = !row.ended;
    fill(
      this.el,
      template({
        ...row,
        isVideo: row.typeMedia === CALL_MEDIA_TYPES.VIDEO,
        state: isRunning ? 'active' : row.missed ? 'missed' : 'answered',
        isMissed: row.missed && row.incoming,
        isRunning,
        time: dayjs(row.time).format('LT'),
        direction: row.incoming ? 'incoming' : 'outgoing',
        statusText: statusOf(row),
        // Nobody has talked in a declined one.
        duration: row.missed || row.status === conferenceStatus.rejected ? '' : row.duration,
      }),
    );
    this.renderSelectedCall();
    return this;
  }

  @Event('click')
  selectItem(): void {
    const { selectedCallCollection } = this.options;
    const selected = !this.model.get('selected');
    this.model.set({ selected }, { silent: true });
    if (selected) selectedCallCollection.add(this.model);
    else selectedCallCollection.remove(this.model);
    this.renderSelectedCall();
  }

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    event.stopPropagation();
    this.selectItem();
  }

  protected _removeElement(): void {
    this.el.remove();
  }

  private renderSelectedCall(): void {
    const isSelected = Boolean(this.model.get('selected'));
    this.el.classList.toggle('calls-history-list__item--active', isSelected);
    this.el.ariaSelected = String(isSelected);
  }
}
