import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { Event } from '../../core/mvc';
import type { MessageModel } from '../../records/messages';
import { AttachmentPreviewView, type ChatOfAttachments } from './AttachmentPreviewView';
import './AttachmentListView.css';

const FEW_ATTACHMENTS = 3;
const SCROLLED_PX = 10;
const LOW_HISTORY_PX = 210;

/** The rows of the pending attachments, in the element that it is given. A row is drawn once, whatever comes after it. */
@View()
export class AttachmentListView extends BaseView<undefined, ChatOfAttachments> {
  declare private frame?: number;
  declare private hasNewRow?: boolean;

  initialize(): void {
    this.listenTo(this.collection, 'add', this.addRow);
    this.listenTo(this.collection, 'remove', this.removeRow);
    this.listenTo(this.collection, 'reset', this.render);
  }

  render(): this {
    this.removeSubviews();
    this.$el.addClass('attachment-list').attr('role', 'list');
    for (const attachment of this.collection.models) this.addRow(attachment as MessageModel);
    this.arrangeSoon();
    return this;
  }

  remove(options?: unknown): this {
    cancelAnimationFrame(this.frame ?? 0);
    return super.remove(options);
  }

  /** Once a frame: a hundred files come one by one, and each measuring would lay all rows out. */
  @Event('scroll')
  arrangeSoon(): void {
    this.frame ??= requestAnimationFrame(() => {
      this.frame = undefined;
      this.arrange();
    });
  }

  private addRow(model: MessageModel): void {
    const row = new AttachmentPreviewView({ model, collection: this.collection, chatModel: this.options.chatModel });
    this.setSubview(model.cid, row);
    this.el.insertBefore(row.render().el, this.el.children[this.collection.indexOf(model)] ?? null);
    this.hasNewRow = true;
    this.arrangeSoon();
  }

  private removeRow({ cid }: MessageModel): void {
    const row = this.getSubview(cid)?.el;
    const hadFocus = row?.contains(document.activeElement);
    const neighbour = (row?.nextElementSibling ?? row?.previousElementSibling)?.querySelector('.js-delete-media');
    this.removeSubview(cid);
    if (hadFocus && neighbour instanceof HTMLElement) takeFocus(neighbour);
    else if (hadFocus) eventBus.trigger(APP_EVENTS.FOCUS_TEXTAREA);
    this.arrangeSoon();
  }

  private arrange(): void {
    const { el } = this;
    const history = document.querySelector('.dialog-chat-wrapper');
    if (this.collection.length === 0) el.classList.remove('attachment-list--low');
    else if (history && history.clientHeight < LOW_HISTORY_PX) el.classList.add('attachment-list--low');
    if (this.hasNewRow) el.scrollTop = el.scrollHeight;
    this.hasNewRow = false;

    const isMany = this.collection.length > FEW_ATTACHMENTS;
    const belowPx = el.scrollHeight - el.clientHeight - el.scrollTop;
    el.classList.toggle('attachment-list--more-above', isMany && el.scrollTop > SCROLLED_PX);
    el.classList.toggle('attachment-list--more-below', isMany && belowPx > SCROLLED_PX);
  }
}
