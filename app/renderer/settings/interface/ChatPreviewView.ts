import Backbone from 'backbone';
import { BaseView, View } from '../../components/view';
import { CHAT_TYPES } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import { ListenToModel } from '../../core/mvc';
import { paintChatBackground } from '../../dialog';
import { MessageView } from '../../messages';
import { ChatModel } from '../../records/chats';
import { MESSAGE_DIRECTION, MESSAGE_TYPE, MessageModel } from '../../records/messages';
import { ChatPicture, type GuiSettings } from '../../records/settings';
import template from './ChatPreviewView.hbs';
import './ChatPreviewView.css';

const DAY = new Date(2020, 5, 23).getTime();

interface PreviewOptions {
  /** Gives the data URL of an uploaded picture. */
  findUpload(id?: string): string | undefined;
}

/** A small chat that wears the settings of its model, which need not be the saved ones. Nothing in it can be used. */
@View({ className: 'settings-list__chat', attributes: { inert: '' } })
export class ChatPreviewView extends BaseView<GuiSettings, PreviewOptions> {
  declare private picture: ChatPicture;

  initialize(): void {
    this.picture = new ChatPicture(this.el);
    this.addBubble('question', 'have-you-chosen-a-new-topic-yet', [11, 42], MESSAGE_DIRECTION.INCOMING);
    this.addBubble('answer', 'not-yet-but-i-already-choosing', [12, 40], MESSAGE_DIRECTION.OUTGOING);
  }

  render(): this {
    this.$el.html(template({ day: DAY }));
    for (const name of ['question', 'answer']) this.renderSubview(name);
    this.showChoices();
    return this;
  }

  @ListenToModel('change')
  showChoices(): void {
    const { theme, themeBackground } = this.model;
    this.el.dataset.theme = theme.value;
    paintChatBackground(this.$el, this.model);
    this.picture.show(themeBackground, this.options.findUpload(themeBackground.background));
  }

  remove(options?: unknown): this {
    this.picture.clear();
    return super.remove(options);
  }

  private addBubble(name: string, key: string, [hours, minutes]: [number, number], direction: number): void {
    const model = new MessageModel({
      _id: `settings-${name}`,
      type: MESSAGE_TYPE.TEXT,
      message: localizationManager.get(key),
      created: new Date().setHours(hours, minutes, 0, 0),
      direction,
      seenByCount: 1,
      user: { _id: name, name },
    });
    const chatModel = new ChatModel({ chatType: CHAT_TYPES.PRIVATE });
    // No event of the server concerns them.
    for (const record of [model, chatModel]) record.release();
    this.registerSubview(
      name,
      new MessageView({ model, chatModel, selectedMessagesCollection: new Backbone.Collection<MessageModel>() }),
    );
  }
}
