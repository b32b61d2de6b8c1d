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
  private readonly el: HTMLElement;
  private readonly isInside: boolean;
  private status = '';
  private chips?: HTMLElement;

  /** A row that is drawn anew keeps its chips, and so its height: new ones would come after the first layout. */
  constructor(
    private readonly row: Row,
    private readonly actions: MessageActions,
    { type, isCompressedMedia, isAbsoluteReaction }: BubbleData,
    former?: MessageFooter,
  ) {
    this.chips = former?.chips;
    this.isInside = isAbsoluteReaction;
    this.el = row.el.querySelector('.js-footer') as HTMLElement;
    this.el.className = clsx(
      'message__footer js-footer',
      this.isInside && 'message__footer--inside',
      (type === MESSAGE_TYPE.STICKER || isCompressedMedia) && 'message__footer--sticker',
      type === MESSAGE_TYPE.LOCATION && 'message__footer--location',
    );
  }

  render(): void {
    this.renderStatus();
    if (!this.actions.model.get('reactions')?.length) this.remove();
    else if (!this.row.el.contains(this.chips ?? null)) this.showReactions();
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
