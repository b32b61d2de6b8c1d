/*
 * Shows one request to join as a list row with name, login, picture and checkbox. A click, a right
 * click and the Enter or Space key all end in the `activate` callback. The row never changes the
 * selection itself: it redraws its box when the model fires `change:selected`.
 */
import { SafeMarkup } from '../../../ui/icon';
import { BaseView, View } from '../../components/view';
import { pictureAvatar } from '../../contacts';
import { Event } from '../../core/mvc';
import type { AccessRequestModel } from '../../records/rooms';
import { groupTexts } from '../groupTexts';
import accessRequestItemTemplate from './accessRequestItemTemplate.hbs';

/** The panel knows whether a click ticks the request or opens its menu. */
@View({ tagName: 'li', className: 'person-row group-member access-request' })
export class AccessRequestItemView extends BaseView<
  AccessRequestModel,
  { activate(event: JQuery.TriggeredEvent): void }
> {
  initialize(): void {
    this.listenTo(this.model, 'change:selected', this.showSelection);
  }

  render(): this {
    const { name, login, avatar } = this.model.get('user') ?? {};
    const thumbnail = avatar?.thumbnail?.nameOnServer;
    const picture = new SafeMarkup(pictureAvatar(thumbnail && `user/${thumbnail}`, false));
    // The tests read the request's id from here to answer it.
    this.el.id = String(this.model.id);
    this.$el.html(accessRequestItemTemplate({ name, login, picture, moreLabel: groupTexts().t('more') }));
    // The fresh markup knows nothing of a selection made before.
    this.showSelection();
    return this;
  }

  @Event('click')
  @Event('contextmenu')
  handleClick(event: JQuery.TriggeredEvent): void {
    if (event.type === 'contextmenu') event.preventDefault();
    this.options.activate(event);
  }

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    // Keys pressed on something inside the row are left to that element.
    if (event.target !== this.el || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    event.stopPropagation();
    this.options.activate(event);
  }

  private showSelection(): void {
    this.$('.access-requests__checkbox').prop('checked', this.model.isSelected());
  }
}
