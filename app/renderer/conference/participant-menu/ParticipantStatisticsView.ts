/*
 * Draws the rows of statisticsRows as a list, once for each render, and adds a style mark for the
 * quality of the connection. It subscribes to nothing, so the figures stay as they were when the
 * dialog opened.
 */
import type { ConferenceMemberModel } from '../../call-engine';
import { BaseView, View } from '../../components/view';
import { NETWORK_QUALITY } from '../../core/consts';
import participantStatisticsTemplate from './participantStatisticsTemplate.hbs';
import { statisticsRows } from './statisticsRows';
import './participantMenu.css';

const QUALITY_MARKS = new Map<number | undefined, string>([
  [NETWORK_QUALITY.GOOD, 'good'],
  [NETWORK_QUALITY.AVERAGE, 'average'],
  [NETWORK_QUALITY.BAD, 'bad'],
]);

/** One look at the connection with a participant. It does not go on measuring. */
@View({ tagName: 'ul', className: 'details-list' })
export class ParticipantStatisticsView extends BaseView<ConferenceMemberModel, { conference?: unknown }> {
  render(): this {
    const rows = statisticsRows(this.model.get('participant'));
    // Only the summary row carries networkQuality. The others look up undefined, which has no
    // entry, and so get no mark.
    const marked = rows.map((row) => ({ ...row, quality: QUALITY_MARKS.get(row.networkQuality) }));
    this.$el.html(participantStatisticsTemplate({ rows: marked }));
    return this;
  }
}
