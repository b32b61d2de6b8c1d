/*
 * Shows the whole layout in prepared states for the gallery. Each scene calls showLayout(), which
 * fills the shared managers and the sidebar store and then renders the layout into `#page`; some
 * scenes fire events afterwards to reach a state that needs a live view.
 */
import type { GalleryPage } from '../../../ui/GalleryPage';
import { ChatContentView } from '../../chats';
import { loginUserManager, type UserRecord } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { LocalIsVeskoSDKInitialized, USER_TYPES } from '../../core/consts';
import { localStorageManager } from '../../core/storage';
import { sidebarStore } from '../sidebar';
import { MainLayoutView } from '.';

const anna: UserRecord = { _id: 'anna', name: 'Anna Sokolova', userid: 'anna', type: USER_TYPES.DEFAULT };

function showLayout({ activeTab = 'chats', user = anna, version = '1.11.0', canCall = true, isSidebarOpen = true }) {
  // User, server info and sidebar state are set before the view exists, because its initialize()
  // and render() read them. Each scene sets them all, so nothing is left over from the scene
  // before.
  loginUserManager.setUser(user);
  localStorageManager.set(LocalIsVeskoSDKInitialized, canCall);
  appStateManager.setSystemInfo([{ name: 'ss', instanceList: [{ status: 'UP', version }] }]);
  sidebarStore.getState().setOpen(isSidebarOpen);
  const tab = { activeTab };
  new MainLayoutView({
    el: '#page',
    mainContent: ChatContentView,
    mainContentOptions: tab,
    sidebarOptions: tab,
  }).render();
}

export default {
  scenes: {
    chats: () => showLayout({}),
    'missed-and-profile': () => {
      showLayout({ activeTab: 'calls' });
      // Fired after the render, since the sidebar listens from its creation on. The second event
      // turns on the mark of a conference that goes on.
      eventBus.trigger(APP_EVENTS.NEW_MISSED_MESSAGE);
      eventBus.trigger(APP_EVENTS.CONFERENCE_REJECT_MINE, {});
      document.querySelector<HTMLElement>('.js-user-profile')?.click();
    },
    banners: () => {
      showLayout({ activeTab: 'calls', version: '1.7.3', canCall: false });
      channel('app-channel').trigger(APP_EVENTS.APP_FRONTEND_UPDATE_AVAILABLE, true);
    },
    'guest-without-sidebar': () => {
      // A long name puts the header's width to the test; the external type reduces the menu to the
      // chats.
      const name = 'Константин Константинопольский-Задунайский';
      showLayout({ user: { _id: 'guest', name, type: USER_TYPES.EXTERNAL }, isSidebarOpen: false });
    },
  },
} satisfies GalleryPage;
