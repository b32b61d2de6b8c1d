import { CheckboxComponent, CheckboxInputModel } from '../../components/controls/checkbox';
import { BaseView, fill } from '../../components/view';
import { TOOLTIP_DATA_ATTR } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { startOutgoingCall } from '../../records/calls';
import type { AnyChat } from '../../records/chats';
import { chatAvatar, presenceOf } from './chatAvatar';
import { chatKindIcon } from './chatKindIcon';
import rowHead from './rowHead.hbs';

interface Head {
  title?: string;
  /** Of a person, while people are to be told apart. */
  place?: string | false;
  timestamp?: unknown;
  /** The call's own time stands below. */
  hasCall: boolean;
  /** Nothing unless the chat is muted or pinned. */
  mutedLabel?: string | false;
  pinnedLabel?: string | false;
}

/**
 * A row of the chats or of the calls: the picture with its dot, the name, and a checkbox while several are being chosen.
 * It only draws its record and holds no state, so a row built late looks like any other.
 */
export abstract class ListedChatView<Chat extends AnyChat, Options> extends BaseView<Chat, Options> {
  protected abstract get isSelected(): boolean;
  protected abstract get checkboxValue(): string;

  protected abstract toggleItem(): void;

  /** What a click does, and Enter. */
  protected abstract open(): void;

  @Event('keydown')
  handleKey(event: JQuery.TriggeredEvent): void {
    if (event.target !== this.el || (event.key !== 'Enter' && event.key !== ' ')) return;
    event.preventDefault();
    event.stopPropagation();
    if (this.checkbox) this.toggleItem();
    else this.open();
  }

  @Event('click .js-start-audio-call')
  connectConferenceWithAudio(event: JQuery.TriggeredEvent): void {
    event.stopImmediatePropagation();
    startOutgoingCall(this.model);
  }

  /** Measured: the library's search of every icon's paths for handlers, of which none is left, cost a tenth of a scroll. */
  protected _removeElement(): void {
    this.el.remove();
  }

  protected part(selector: string): HTMLElement {
    return this.el.querySelector(selector) as HTMLElement;
  }

  protected showHead(head: Head): void {
    const isActive = Boolean(this.model.get('isActive'));
    this.el.classList.toggle('contacts-list__item--active', isActive);
    this.el.ariaCurrent = isActive ? 'true' : null;
    const [presence, dot] = [presenceOf(this.model), this.part('.js-user-status')];
    fill(this.part('.js-picture'), chatAvatar(this.model));
    if (presence) this.part('.js-contact-avatar').setAttribute(TOOLTIP_DATA_ATTR, presence.text);
    else this.part('.js-contact-avatar').removeAttribute(TOOLTIP_DATA_ATTR);
    dot.hidden = !presence;
    dot.style.background = presence?.color ?? '';
    const isGuest = this.model.isWithGuest();
    const place = isGuest ? localizationManager.get('user-external') : head.place;
    const isNameFirst = Boolean(place) && !isGuest;
    const kindIcon = chatKindIcon(this.model);
    fill(this.part('.contact-details__header'), rowHead({ ...head, place, isNameFirst, kindIcon }));
  }

  /** A checkbox exists only while rows are being chosen. */
  protected showCheckbox(isOn: boolean, canBeChosen = true): void {
    const holder = this.part('.contacts-list__checkbox');
    holder.hidden = !isOn;
    if (!isOn || !canBeChosen) this.removeSubview('checkbox');
    else if (!this.checkbox) holder.append(this.renderItemCheckbox().el);
    this.checkbox?.setCheck(this.isSelected);
  }

  private get checkbox(): CheckboxComponent | undefined {
    return this.getSubview<CheckboxComponent>('checkbox');
  }

  private renderItemCheckbox(): CheckboxComponent {
    const model = new CheckboxInputModel({ value: this.checkboxValue });
    const checkbox = new CheckboxComponent({ model, isLikeRadio: true });
    this.setSubview('checkbox', checkbox);
    checkbox.on('checked', this.toggleItem, this);
    return checkbox.render();
  }
}
