/*
 * Shows the info panel of a call in two gallery states, with no server behind it: panelCall
 * supplies the models, and the raised hands are written straight into the query cache. Each state
 * lays out its place as a row, then lets showPanel build the window's wrapper and put a rendered
 * panel into it. The server version is set while the module loads, before a state can run.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import { handRaisingUserListQueries, type RaisedHand } from '../../calls';
import '../../chat-info';
import { queryClient } from '../../connection/query';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { panelCall, rosterAnswer } from '../testing/panelCall';
import conferenceInfoPanelWrapperTemplate from '../window/conferenceInfoPanelWrapperTemplate.hbs';
import { ConferenceInfoPanelView } from '.';
import '../window/ConferenceView.css';

runServerVersion('1.11.0');

/** In the place that the window keeps for it. */
function showPanel(place: HTMLElement, call: ReturnType<typeof panelCall>): ConferenceInfoPanelView {
  const stage = document.createElement('div');
  stage.className = 'conference-modal';
  stage.dataset.theme = 'dark';
  stage.style.height = '620px';
  stage.innerHTML = conferenceInfoPanelWrapperTemplate({ isNotPrivate: true, isOpenInfoPanel: true });
  // A small window lays the panel over the call, which is not here.
  stage.querySelector<HTMLElement>('.info-panel-wrapper')?.style.setProperty('margin', '0');
  place.append(stage);
  const panel = new ConferenceInfoPanelView(call);
  stage.querySelector('.js-conference-info-panel')?.append(panel.el);
  return panel.render();
}

/** As if the server had just answered. */
function answerHands(count: number): void {
  // The person at index 1 gets isTempSpeaker 1 and the others 0, so a count of 7 has one speaker
  // for the time being and six plain hands.
  const users = rosterAnswer(24, true)
    .data.participants.innerOnline.slice(0, count)
    .map((person, index) => ({
      ...person,
      avatar: '',
      handRaisedAt: 1,
      isTempSpeaker: Number(index === 1),
      inCall: 0,
    }));
  // The key comes from the query itself, so that the panel looks up this very entry; the data has
  // the pages and pageParams of an infinite query.
  const key = handRaisingUserListQueries.getHandRaising('call').queryKey;
  const page = { page: 1, size: 20, totalCount: count, users: users as unknown as RaisedHand[] };
  queryClient.setQueryData(key, { pages: [page], pageParams: [1] });
}

export default {
  states: {
    async members(place) {
      place.style.cssText = 'display: flex; gap: 32px';
      showPanel(place, panelCall(24));
      const below = showPanel(place, panelCall(24, 'regular_call'));
      // The rows need a layout before the list can scroll. An offset beyond the end, such as 9999,
      // stops at the last row.
      await new Promise(requestAnimationFrame);
      below.$('.people-list').scrollTop(9999);
    },
    async 'raised hands'(place) {
      place.style.cssText = 'display: flex; gap: 32px';
      answerHands(7);
      showPanel(place, panelCall(24)).$('.js-tab').last().trigger('click');
    },
  },
} satisfies GalleryPage;
