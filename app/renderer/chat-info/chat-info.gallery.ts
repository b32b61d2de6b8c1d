/*
 * Sets up sample states of the info panel for a gallery page: a person, rooms, saved messages and
 * a profile. The panels helper turns chat entries into a function that mounts one panel after
 * another, selects a chat in it and may open a details section. User and server version are set
 * when the module loads, before any of these functions runs.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { loginUserManager } from '../connection/session';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { localizationManager } from '../core/i18n';
import { type ChatAttributes, ChatModel, toggleChatInfoPanel } from '../records/chats';
import { groupEntry, privateEntry } from '../records/chats/chats.fixture';
import { InfoPanelAboutListView } from './about/InfoPanelAboutListView';
import type { DetailsContent } from './details/InfoPanelDetailsView';
import { ChatInfoPanelView } from './panel/ChatInfoPanelView';
import { mountPanel } from './panel.fixture';
import { InfoPanelSharedChatsView } from './shared-chats/InfoPanelSharedChatsView';

loginUserManager.setUser({ _id: 'anna', type: 1 });
runServerVersion('1.11.0');

const user = { name: 'Ben Okafor', type: 1, onlineStatus: 1, mood: { type: 2, text: 'until Monday' } };
const userDetail = {
  ...user,
  userid: 'benjamin',
  companyName: 'Engineering',
  manager: { _id: 'priya', name: 'Priya Raman' },
  sip: [{ shortPhone: '1042' }],
};
const ben = privateEntry('ben', { userDetail }, user);
const description = 'Everything about the next release.\nThe plan is reviewed on Tuesdays.';

/**
 * The class is passed rather than an instance, because the view needs the model that is made along
 * with its panel.
 */
type Details = [titleKey: string, View: new (options: { model: ChatModel }) => DetailsContent];

const panels =
  (...entries: [ChatAttributes, Details?][]) =>
  async (place: HTMLElement) => {
    place.style.cssText = 'display: flex; flex-wrap: nowrap; gap: 32px';
    for (const [entry, details] of entries) {
      const { panel, column } = mountPanel(place, 480);
      const model = new ChatModel(entry);
      column.style.margin = '0';
      // The chat has to be selected before a section can slide over it.
      panel.handleRoomSelect(model);
      if (details) panel.showDetailsWrapper(localizationManager.get(details[0]), new details[1]({ model }));
    }
    toggleChatInfoPanel(false);
    // The state counts as ready only after half a second: the details begin to slide 100 ms after
    // their content is in place, and then need time to arrive.
    await new Promise((slid) => setTimeout(slid, 500));
  };

export default {
  states: {
    'a person': panels([ben], [ben, ['about-user', InfoPanelAboutListView]]),
    rooms: panels(
      [groupEntry('Spring release', {}, { description, userStatus: 3, hasGuests: true })],
      [groupEntry('A very long name '.repeat(18), { waitingForJoinApprove: true }, { readOnly: 1 })],
    ),
    'saved messages; no shared groups': panels(
      [{ chatType: 4, roomID: '4-anna' }],
      [ben, ['general-chats', InfoPanelSharedChatsView]],
    ),
    'in a profile': (place) => {
      // A profile gets its model at construction and is rendered directly, with no selection and
      // no column around it.
      const panel = new ChatInfoPanelView({ model: new ChatModel(ben), isUserProfile: true });
      panel.render().$el.width(340).appendTo(place);
    },
  },
} satisfies GalleryPage;
