/*
 * Draws one search hit as a row, with its last or running call and the buttons to start, join or
 * end one. The hit itself stays in `model`, while `callModel` is a chat record built from it, and
 * a change of that record redraws the row. News of calls takes one path: the history entry is
 * read, put on the hit, copied from there to the record, and so drawn. Clicks go out through the
 * calls channel or to startOutgoingCall.
 */
import type Backbone from 'backbone';
import _ from 'underscore';
import { BaseView, fill, View } from '../../components/view';
import { asRecord } from '../../connection/session';
import { chatAvatar, chatKindIcon, getOverlapBlock, lastSeenLine, presenceOf } from '../../contacts';
import { APP_EVENTS, channel } from '../../core/bus';
import { CALL_MEDIA_TYPES, conferenceStatus } from '../../core/consts';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import {
  activeConferenceStatus,
  type CallHistoryChatAttributes,
  CallHistoryChatModel,
  getCallManager,
  startOutgoingCall,
} from '../../records/calls';
import { conferenceOf, roomIDOf } from '../../records/chats';
import { CALL_CONTROLS, callControlOf } from '../call-button/callControlOf';
import { CallControlWidgetView } from '../row-control/CallControlWidgetView';
import type { CallHistorySearchModel } from './CallHistorySearchModel';
import { callHitLine } from './callHitLine';
import template from './searchedCallTemplate.hbs';

const callTexts = createI18nModule({ 'video-call': { ru: 'Видеозвонок', en: 'Video call' } });

interface Options {
  searchModel: CallHistorySearchModel;
  /** Where a chat of this kind keeps the hit. */
  target: 'user' | 'room';
  chatType: number;
}

/** A person, group or number that was found among the calls, drawn from a record that follows the server by itself. */
@View({ tagName: 'li', className: 'contacts-list__item', attributes: { tabindex: 0 } })
export class SearchedCallItemView extends BaseView<Backbone.Model, Options> {
  /**
   * Declared without a field of its own, since Backbone runs initialize() inside the parent
   * constructor, and a field set up after that could wipe the value.
   */
  declare callModel: CallHistoryChatModel;

  initialize(): void {
    const { target, chatType } = this.options;
    // A found group lists its members' names where a room keeps their roles.
    const { users: _names, ...hit } = this.model.attributes;
    // The hit goes under the key that its kind of chat uses: with the target "user" this gives {
    // chatId, chatType, isMuted, user: hit }.
    const chat = { chatId: hit._id, chatType, isMuted: hit.isMuted, [target]: hit };
    // A hit without a room id gets one worked out from the chat's parts, so this needs `chat`
    // first.
    const roomID = hit.roomID || roomIDOf(chat);
    // The `_id` comes from the history entry, while `chatId` keeps the id of the person or group.
    this.callModel = new CallHistoryChatModel({ ...chat, ...this.calls, roomID, isActive: false });
    this.listenTo(this.callModel, 'change change:conference', this.render);
    // Setting the record is enough to redraw, through the listener above.
    this.listenTo(this.model, 'change:callhistory_docs', () => this.callModel.set(this.calls));
    // While a call runs in the room the history is not read, as the row then shows the running
    // call. The default covers an event without data.
    this.listenTo(channel('socket-channel'), APP_EVENTS.CALL_HISTORY_UPDATED, ({ roomId } = {}) => {
      if (roomId === this.callModel.roomID && !conferenceOf(roomId)) void this.readCalls();
    });
  }

  render(): this {
    const chat = this.callModel;
    const isActive = Boolean(chat.get('isActive'));
    this.el.classList.toggle('contacts-list__item--active', isActive);
    this.el.ariaCurrent = isActive ? 'true' : null;
    // The old control goes before its place in the markup is filled anew. showRunningCall() must
    // follow the fill, because it looks for its container there.
    this.removeSubview('call');
    fill(this.el, template(this.prepareData()));
    this.showRunningCall();
    return this;
  }

  @Event('click')
  onClick(): void {
    channel('calls-channel').trigger(APP_EVENTS.CALL_SELECT_REQUEST, this.callModel);
  }

  @Event('keydown')
  handleKey(event: JQuery.KeyDownEvent): void {
    // Keys count only on the row itself. Enter on a button inside it keeps its own meaning and
    // does not select the chat.
    if (event.target !== this.el || (event.key !== 'Enter' && event.key !== ' ')) return;
    // A blank would otherwise scroll the page.
    event.preventDefault();
    this.onClick();
  }

  @Event('click .js-btn-audiocall')
  handleAudioCall(): void {
    this.startCall(CALL_MEDIA_TYPES.AUDIO);
  }

  @Event('click .js-btn-videocall')
  handleVideoCall(): void {
    this.startCall(CALL_MEDIA_TYPES.VIDEO);
  }

  @Event('click .js-start-audio-call')
  joinCall(): void {
    // The button belongs to the nested control, which leaves this click to the row. No media type
    // is passed here, unlike when a call is started.
    startOutgoingCall(this.callModel);
  }

  remove(options?: unknown): this {
    // The row made this record in initialize(), so it also releases it.
    this.callModel.release();
    return super.remove(options);
  }

  private get calls(): Pick<CallHistoryChatAttributes, '_id' | 'lastConference'> {
    return _.pick(asRecord(this.model.get('callhistory_docs')), '_id', 'lastConference');
  }

  /** Of the chat's entry in the history only this: a hit knows more of the person. */
  private async readCalls(): Promise<void> {
    // A short-lived record, used just to fetch the entry by its room.
    const entry = new CallHistoryChatModel({ roomID: this.callModel.roomID ?? undefined });
    // An entry without a last call changes nothing, and a failed request leaves the row as it was.
    // Both outcomes are handled here, so the release below is reached either way.
    await entry.fetch().then(
      () => entry.has('lastConference') && this.model.set({ callhistory_docs: entry.attributes }),
      () => {},
    );
    entry.release();
  }

  private startCall(typeMedia: number): void {
    startOutgoingCall(this.callModel, { typeMedia, callType: this.callModel.getSupportedCallTypes() });
  }

  private prepareData(): object {
    const { callModel: chat } = this;
    const searchStr = this.options.searchModel.get('searchStr') ?? '';
    const { title } = chat.getChatInfo();
    const isPrivate = chat.isPrivateChat();
    // A running call goes before the last one from the history. Without one this is empty, and the
    // `??` below falls back to lastConference.
    const isRunning = conferenceOf(chat.roomID) && { status: conferenceStatus.talking };
    const startControl = this.startControl;
    return {
      title,
      searchStr,
      avatar: chatAvatar(chat),
      kindIcon: chatKindIcon(chat),
      status: presenceOf(chat),
      preview: getOverlapBlock(
        {
          title: title ?? undefined,
          isPrivate,
          fields: { ...(chat.get('user') ?? chat.get('room')) },
          memberNames: this.model.get('users'),
        },
        searchStr,
      ),
      call: callHitLine(isRunning ?? chat.get('lastConference')),
      lastSeen: isPrivate && lastSeenLine(chat.get('user') ?? {}),
      startLabel: startControl && localizationManager.get(CALL_CONTROLS[startControl].tooltip),
      videoLabel: callTexts().t('video-call'),
      isBusy: getCallManager().isCalling,
    };
  }

  /**
   * Joining and finishing belong to the nested control, so for them there is no start button
   * label. showRunningCall() tests for the same two values, and the two must stay in step.
   */
  private get startControl() {
    const control = callControlOf(this.callModel);
    return control === 'join' || control === 'finish' ? undefined : control;
  }

  private showRunningCall(): void {
    const { callModel: model } = this;
    const control = callControlOf(model);
    if (control !== 'join' && control !== 'finish') return;
    // The control draws into an element it is given, so one is made and put in place before it
    // renders.
    const el = document.createElement('div');
    this.$('.js-call-controls').append(el);
    const call = new CallControlWidgetView({
      el,
      model,
      conference: conferenceOf(model.roomID),
      activeConference: activeConferenceStatus(model.roomID),
    });
    // Kept under the name that render() removes, so a redraw does not leave the old control
    // behind.
    this.setSubview('call', call);
    call.render();
  }
}
