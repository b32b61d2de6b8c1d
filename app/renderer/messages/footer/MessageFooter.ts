import clsx from 'clsx';
import _ from 'underscore';
import { takeFocus } from '../../components/focus';
import { type BaseView, copiesOf } from '../../components/view';
import { injector } from '../../core/injector';
import { MessageFooterReactions } from '../../reactions';
import { MESSAGE_TYPE } from '../../records/messages';
import type { MessageActions } from '../actions/MessageActions';
import type { BubbleData } from '../bubble/prepareData';
import { MessageFooterStatus } from './MessageFooterStatus';
import './footer.css';

const ISLAND = 'message-reactions';

/** A single drawing in a row's markup would have the engine parse all of it on a slower way. */
const copiesOfIcon = _.memoize((name: string) =>
  copiesOf(() => String(injector.get('icon.registry').get(name, 'chatDetails', { name }))),
);

type Row = Pick<BaseView, 'el' | 'addComponentSubview' | 'removeComponentSubview'>;

/**
 * A bubble's last line. Time and marks are plain markup, so they stand at the first layout. Only a message with
 * reactions has an island: each one costs its container a listener for every kind of event.
 */
export class MessageFooter {
  private isInside = false;
  private status = '';
  private chips?: HTMLElement;

  constructor(
    private readonly row: Row,
    private readonly actions: MessageActions,
  ) {}

  /** What the bubble holds decides how it looks. */
  fitTo({ type, isCompressedMedia, isAbsoluteReaction }: BubbleData): void {
    this.isInside = isAbsoluteReaction;
    this.el.className = clsx(
      'message__footer js-footer',
      this.isInside && 'message__footer--inside',
      (type === MESSAGE_TYPE.STICKER || isCompressedMedia) && 'message__footer--sticker',
      type === MESSAGE_TYPE.LOCATION && 'message__footer--location',
      this.chips && !this.isInside && 'message__footer--reactions',
    );
  }

  render(): void {
    this.renderStatus();
    if (!this.actions.model.get('reactions')?.length) this.remove();
    else if (this.chips?.parentElement !== (this.isInside ? this.row.el : this.el)) this.showReactions();
  }

  remove(): void {
    if (!this.chips) return;
    const hadFocus = this.chips.contains(document.activeElement);
    this.row.removeComponentSubview(ISLAND);
    this.chips.remove();
    this.chips = undefined;
    if (hadFocus) takeFocus(this.row.el.querySelector<HTMLElement>('.message__babble'), { preventScroll: true });
    this.el.classList.remove('message__footer--reactions');
  }

  private get el(): HTMLElement {
    return this.row.el.querySelector('.js-footer') as HTMLElement;
  }

  private renderStatus(): void {
    const status = MessageFooterStatus({ messageModel: this.actions.model, isAbsoluteStatus: this.isInside });
    if (status === this.status) return;
    this.status = status;
    this.el.querySelector('.message__footer-status')?.remove();
    this.el.insertAdjacentHTML('beforeend', status.trim());
    for (const mark of this.el.querySelectorAll<HTMLElement>('.message__footer-status > [data-icon]')) {
      mark.append(copiesOfIcon(mark.dataset.icon ?? '')());
    }
  }

  /** Below a bare picture, else in the footer's line. */
  private showReactions(): void {
    this.chips ??= this.mountReactions();
    if (this.isInside) this.row.el.append(this.chips);
    else this.el.prepend(this.chips);
    this.el.classList.toggle('message__footer--reactions', !this.isInside);
  }

  private mountReactions(): HTMLElement {
    const { model, addReaction, removeReaction } = this.actions;
    const container = document.createElement('div');
    container.className = 'message__reactions js-reactions';
    this.row.addComponentSubview(ISLAND, {
      component: MessageFooterReactions,
      props: { model, onAddReaction: addReaction, onRemoveReaction: removeReaction },
      container,
    });
    return container;
  }
}
