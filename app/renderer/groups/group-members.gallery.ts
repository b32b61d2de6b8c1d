/*
 * Gallery states for the members panel, the access requests and the leave dialog, filled from
 * fixtures without opening a popup. The user and the server version are set once when the module
 * loads, before a state builds its views. Each state gets a place element and puts its views into
 * it, with showInColumn doing the layout for the panels.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { loginUserManager } from '../connection/session';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { AccessRequestCountModel, type AccessRequestsCollection } from '../records/rooms';
import { RoomLeaveModalView } from './leaving/RoomLeaveModalView';
import { roomWithMembers } from './members.fixture';
import { GroupMembersPanelView } from './members-panel/GroupMembersPanelView';
import { AccessRequestsView } from './requests/AccessRequestsView';

loginUserManager.setUser({ _id: 'anna', type: 1 });
// This one takes successors from the loaded members.
runServerVersion('1.10.3');

function showInColumn<Panel extends GroupMembersPanelView | AccessRequestsView>(
  place: HTMLElement,
  panel: Panel,
  width = 340,
) {
  place.style.cssText = 'display: flex; gap: 32px';
  // The panel is attached before it is rendered, so it already has its width and height in the
  // page while it draws.
  panel.$el.css({ width, height: 520, outline: '1px solid var(--main-border)' }).appendTo(place);
  panel.render();
  return panel;
}

function showRequests(place: HTMLElement, names: string[]): AccessRequestsView {
  const accessRequestsCount = new AccessRequestCountModel({ roomID: '3-team', count: names.length });
  const panel = showInColumn(place, new AccessRequestsView({ roomID: '3-team', accessRequestsCount }), 280);
  // Reflect.get is not checked against the class, so a renamed field would fail only when the
  // state is shown.
  const requests: AccessRequestsCollection = Reflect.get(panel, 'requests');
  requests.reset(names.map((name, index) => ({ _id: name, user: { name, login: `login${index}` } })));
  // Together with the reset this is the state of a finished load: filled, at its end and not
  // fetching.
  requests.isReachedToEnd = true;
  requests.setFetching(false);
  return panel;
}

/**
 * Takes the name of the method that draws the wanted screen. The modal is never opened, so static
 * positioning keeps it in the flow of its place.
 */
const leaving = (screen: 'render' | 'renderUsual' | 'renderSelectAdmin') => (place: HTMLElement) => {
  const modal = new RoomLeaveModalView({ model: roomWithMembers(12, { name: 'Weekly sync' }) });
  modal.$el.css({ position: 'static' }).appendTo(place);
  modal[screen]();
};

export default {
  states: {
    members(place) {
      const link = { url: 'k3Xb9QmZ', duration: 60, createdAt: Date.UTC(2030, 4, 17) };
      const model = roomWithMembers(2000, { link, supportedCallTypes: ['conference'] });
      showInColumn(place, new GroupMembersPanelView({ model }));
      // Shares the model with the wider panel; the search can follow directly because showInColumn
      // has already rendered.
      showInColumn(place, new GroupMembersPanelView({ model }), 280).handleUsersSearch('nobody');
    },
    requests(place) {
      // One name contains tags, which would be noticed at once if they were taken as markup.
      const names = ['Clara Mendes', 'Полина Воронцова-Дашкевич', '<b>Farid</b> Rahimi'];
      showRequests(place, names);
      const selecting = showRequests(place, names);
      selecting.setMultipleSelect(true);
      // The click comes after multiple selection is switched on, so that it selects the row.
      selecting.$('.access-request')[0]?.click();
      showRequests(place, []);
    },
    'leaving: the question': leaving('renderUsual'),
    'leaving: the only admin': leaving('render'),
    'leaving: successors': leaving('renderSelectAdmin'),
  },
} satisfies GalleryPage;
