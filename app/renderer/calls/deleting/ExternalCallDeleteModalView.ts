import type Backbone from 'backbone';
import { BasePopupView, type PopupEvent } from '../../components/popup';
import { View } from '../../components/view';
import { Event } from '../../core/mvc';
import type { CallHistoryChatModel } from '../../records/calls';
import template from './callDeletePopupTemplate.hbs';
import { externalCallDeleteTexts } from './externalCallDeleteTexts';
import './ExternalCallDeleteModalView.css';

type Chats = Backbone.Collection<CallHistoryChatModel> | CallHistoryChatModel[];

interface DeleteOptions {
  /** The selection, which the confirmation empties, or a plain list. */
  selectedCallsCollection: Chats;
  /** Deletes what is left of them by then: another device may have deleted some. */
  onDeleteCalls(chats: CallHistoryChatModel[]): void;
  onSelectedClose?(): void;
}

/** Asks whether the call history of one or more chats shall go. It sends nothing itself. */
@View({ className: 'popup-layout', escapeEvent: 'externalCallDeleteModal' })
export class ExternalCallDeleteModalView extends BasePopupView<undefined, DeleteOptions> {
  render(): this {
    const { t } = externalCallDeleteTexts();
    const [name, ...others] = this.options.selectedCallsCollection.map(
      (chat: CallHistoryChatModel) => chat.getChatInfo().title,
    );
    const count = others.length === 0 ? 'one' : 'many';
    this.$el.html(
      template({
        name: count === 'one' && name,
        deleteCallsTitle: t(`delete-calls-in-chats-${count}-external-delete`),
        confirmationDeleteCallsTitle: t(`confirmation-delete-calls-in-chats-${count}-external-delete`),
        cancel: t('cancel-call-external-delete'),
        delete: t('delete-call-external-delete'),
      }),
    );
    return this;
  }

  @Event('click .js-cancel-btn')
  handleCancel(event?: PopupEvent): void {
    super.handleCancel(event);
  }

  @Event('click .js-submit-btn')
  handleSubmit(event?: PopupEvent): void {
    super.handleSubmit(event);
  }

  submit(): void {
    const { selectedCallsCollection: chosen, onDeleteCalls, onSelectedClose } = this.options;
    onDeleteCalls(Array.isArray(chosen) ? chosen : [...chosen.models]);
    if (!Array.isArray(chosen)) chosen.reset();
    onSelectedClose?.();
  }
}
