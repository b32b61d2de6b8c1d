import { leaveField, takeFocus } from '../../components/focus';
import { Hits } from '../../components/hits';
import { APP_EVENTS, channel } from '../../core/bus';
import { targetChoice } from '../../records/chats';

/** The rows of whichever panel of the sidebar the header's field searches. Enter there is a click on the marked one. */
export const headerHits = new Hits<HTMLElement>({
  mark: (row, isMarked) => row.toggleAttribute('data-marked', isMarked),
  enter(row, wish) {
    if (row) takeFocus(row, { wish });
    else channel('search-channel').trigger(APP_EVENTS.HEADER_INPUT_BLUR);
  },
  pick(row) {
    // Whoever ticks chats goes on with the next name. Anybody else has gone to what opens now.
    if (!targetChoice.hasPanelSelected) leaveField();
    if (!row.querySelector(':checked')) row.click();
  },
});
