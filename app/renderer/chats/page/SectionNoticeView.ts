/*
 * Fills the section with an icon, a title and a text in Russian or English; the texts are asked
 * for anew in render and replace the whole content, so rendering again leaves no second notice.
 */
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
});

/** The sidebar of the calls, which have no list yet: it says so. */
@View({ tagName: 'section', className: 'section-notice' })
export class SectionNoticeView extends BaseView<undefined> {
  render(): this {
    const { t } = noticeTexts();
    this.$el.html(template({ icon: 'calls', title: t('calls-title'), text: t('calls-text') }));
    return this;
  }
}
