/*
 * Fills the content area with a notice made of a picture, a title and a text. The open tab arrives
 * through `render`, the search through two events on the search channel, and both ways end in
 * `showNotice`, which replaces the whole content. The tab is kept in `this.options`, so cancelling
 * a search brings back the notice of the section that was open.
 */
import { IpcDeeplinkEvent } from '../../shared/channels/names';
import { BaseView, View } from '../components/view';
import { APP_EVENTS, channel } from '../core/bus';
import { hostIpc } from '../core/host';
import { createI18nModule } from '../core/i18n';
import template from './ChatContentView.hbs';
import './ChatContentView.css';

const noticeTexts = createI18nModule({
  'chats-title': { ru: 'Здесь будут ваши чаты', en: 'Your chats will be here' },
  'chats-text': {
    ru: 'Вы вошли в учётную запись. Переписка появится в одной из следующих версий.',
    en: 'You are signed in. Conversations are coming in a later version.',
  },
  'calls-title': { ru: 'Здесь будут ваши звонки', en: 'Your calls will be here' },
  'calls-text': {
    ru: 'Звонки и их история появятся в одной из следующих версий.',
    en: 'Calls and their history are coming in a later version.',
  },
  'contacts-title': { ru: 'Здесь будут ваши коллеги', en: 'Your colleagues will be here' },
  'contacts-text': {
    ru: 'Список контактов появится в одной из следующих версий.',
    en: 'The list of contacts is coming in a later version.',
  },
  'search-title': { ru: 'Поиск пока недоступен', en: 'Search is not available yet' },
  'search-text': {
    ru: 'Он появится вместе с чатами и контактами.',
    en: 'It is coming together with chats and contacts.',
  },
});

/**
 * The keys also form the text keys: `calls` leads to `calls-title` and `calls-text`, so a new
 * subject needs both in `noticeTexts`.
 */
const PICTURES = {
  chats: { icon: 'chat', iconNamespace: 'sidebar' },
  calls: { icon: 'calls', iconNamespace: 'sidebar' },
  contacts: { icon: 'contacts', iconNamespace: 'sidebar' },
  search: { icon: 'search', iconNamespace: 'actions' },
};

interface ChatContentOptions {
  activeTab?: string;
  roomID?: string;
}

/** The content area of the three sections. None has its screens yet, and it says so. */
@View({ tagName: 'section', className: 'section-notice' })
export class ChatContentView extends BaseView<undefined, ChatContentOptions> {
  initialize(): void {
    this.listenTo(channel('search-channel'), APP_EVENTS.HEADER_SEARCH_ALL, () => this.showNotice('search'));
    this.listenTo(channel('search-channel'), APP_EVENTS.HEADER_SEARCH_CANCEL, () => this.render());
  }

  /**
   * Merges into the kept options, so a call without arguments draws the last tab again.
   */
  render(options?: ChatContentOptions): this {
    const { activeTab } = Object.assign(this.options, options);
    // A missing or unknown tab falls back to the chats.
    this.showNotice(activeTab === 'calls' || activeTab === 'contacts' ? activeTab : 'chats');
    // Sent on each render, so also after a cancelled search.
    hostIpc.send(IpcDeeplinkEvent.signInByLinkReadyToHandle);
    return this;
  }

  private showNotice(subject: keyof typeof PICTURES): void {
    const { t } = noticeTexts();
    this.$el.html(template({ ...PICTURES[subject], title: t(`${subject}-title`), text: t(`${subject}-text`) }));
  }
}
