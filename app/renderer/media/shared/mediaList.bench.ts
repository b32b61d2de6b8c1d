/*
 * Measures whether adding a page to a long list of photos costs more than adding the first. Each
 * round fills a fresh panel with 100 pages of 20 and times them one by one; the figure sets the
 * median of the last page against that of the first.
 */
import { type Figure, median } from '../../../shared/Figure';
import { ChatModel } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { messageAt, withFile } from '../../records/messages/messages.fixture';
import { GroupMediaPanelView } from './list/GroupMediaPanelView';
import { MEDIA_KINDS } from './mediaKinds';

const ROUNDS = 5;
const PAGES = 100;
const PAGE_SIZE = 20;
/** Some 200 photos a month. */
const MINUTES_APART = 216;

/** Milliseconds of script and layout for each page. */
function timePages(): number[] {
  const chat = new ChatModel(groupEntry('photos'), { parse: true });
  const panel = new GroupMediaPanelView({ chat, roomID: '3-photos', kind: MEDIA_KINDS[0] });
  // Pages come from `addPage` below, so the panel must not ask a server for its own.
  panel.months.fetchNextPage = () => {};
  panel.el.style.cssText = 'width: 320px; height: 600px';
  document.body.append(panel.render().el);

  const times = Array.from({ length: PAGES }, (_, page) => {
    // Times fall from 2,000 × 216 for the first photo to 216 for the last, so pages arrive newest
    // first.
    const list = Array.from({ length: PAGE_SIZE }, (_, index) =>
      messageAt(((PAGES - page) * PAGE_SIZE - index) * MINUTES_APART, withFile('image/png')),
    );
    const start = performance.now();
    panel.months.addPage({ list });
    // Reading the box forces the layout now, inside the measured time.
    panel.el.getBoundingClientRect();
    return performance.now() - start;
  });
  panel.remove();
  chat.release();
  return times;
}

export default function measurePages(): Figure[] {
  const rounds = Array.from({ length: ROUNDS }, timePages);
  const ofPage = (index: number) => median(rounds.map((times) => times.at(index) ?? 0));
  return [
    { name: 'Page 100 of 2,000 photos, against page 1', value: ofPage(-1), unit: 'ms', against: ofPage(0), limit: 1.5 },
  ];
}
