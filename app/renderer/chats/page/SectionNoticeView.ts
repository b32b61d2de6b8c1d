import { BaseView, View } from '../../components/view';
import { createI18nModule } from '../../core/i18n';
import template from './SectionNoticeView.hbs';
import './SectionNoticeView.css';

const noticeTexts = createI18nModule({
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
});

/** The sidebar of a section that has no list yet, and says so. */
@View({ tagName: 'section', className: 'section-notice' })
export class SectionNoticeView extends BaseView<undefined, { section: 'calls' | 'contacts' }> {
  render(): this {
    const [{ t }, { section }] = [noticeTexts(), this.options];
    this.$el.html(template({ icon: section, title: t(`${section}-title`), text: t(`${section}-text`) }));
    return this;
  }
}
