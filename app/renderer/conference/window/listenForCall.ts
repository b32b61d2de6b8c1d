import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT, SOCKET_IS_BACK } from '../../core/bus';
import { injector } from '../../core/injector';
import { refreshChat } from '../../records/chats';
import type { PushToTalk } from '../placement/PushToTalk';
import type { ViewModes } from '../placement/ViewModes';
import type { WindowPlacement } from '../placement/WindowPlacement';
import type { RunningCall } from '../session/RunningCall';
import type { CallUpdates } from '../updates/CallUpdates';
import type { CallWindow } from './CallWindow';

interface CallParts {
  view: CallWindow;
  call: RunningCall;
  placement: WindowPlacement;
  modes: ViewModes;
  pushToTalk: PushToTalk;
  updates: CallUpdates;
}

/** All that a running call's window listens to, and who answers it. */
export function listenForCall(parts: CallParts): void {
  listenToRecords(parts);
  listenToPage(parts);
  listenToServer(parts);
  listenToTools(parts);
}

function listenToRecords({ view, call, placement, modes, updates }: CallParts): void {
  const { state, model } = view;
  view.listenTo(state, {
    'change:microphone change:camera': () => call.handleFlagChange(),
    'change:isFullVideo': () => modes.toggleFullVideo(),
    'change:isMosaicVideo': () => modes.showLayout(),
    'change:fullScreen': () => {
      call.documents.showSharedDocument();
      eventBus.trigger(APP_EVENTS.CALL_MODAL_CHANGE);
    },
    'change:screenSharingParticipants': (_state, sharing) =>
      call.documents.followScreens(state.previous('screenSharingParticipants') ?? [], sharing),
    'change:isToolsVisible': () => call.remoteControl.onToolsVisibilityStateChange(),
    'change:remoteControl': () => call.remoteControl.handleToggleVideoBorder(),
  });
  view.listenTo(model, {
    'change:userStatus change:isTempSpeaker change:callType': () => call.handleUserStatusChange(),
    'change:name': () => view.showName(),
    'change:recording': () => updates.handleUnheardRecording(),
    'change:typeUnion': () => view.handleUnheardMove(),
  });
  const showSelected = () => {
    // It is about whoever was shown before.
    view.screens.removeMenu();
    view.renderVideoStream();
  };
  view.listenTo(model.members, {
    'change:selected': (member) => member.get('selected') && showSelected(),
    'select:nobody': showSelected,
    'change:selected:media change:selected:userData': () => view.renderVideoStream(),
  });
  view.listenTo(injector.get('settings.model'), { change: () => call.media.handleSettingsChange() });
  view.listenTo(appStateManager.state, { 'change:chat': () => placement.handleRoomChange() });
  view.listenTo(appStateManager.state.get('infoPanel'), { change: () => placement.handleInfoPanelStateChange() });
}

function listenToPage({ view, placement, pushToTalk }: CallParts): void {
  view.listenTo(channel('app-channel'), {
    [APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED]: (status) => view.handlePermission('microphone', status),
    [APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED]: (status) => view.handlePermission('camera', status),
    [APP_EVENTS.APP_COLLAPSE_CALL_VIEW]: () => placement.onSmallScreen(),
    [APP_EVENTS.APP_MODAL_CALL_VIEW]: (hook) => view.toggleModal(hook),
    [APP_EVENTS.APP_EXPAND_CALL_VIEW]: () => view.onFullScreen(),
    [APP_EVENTS.CALL_CHAT_OPENED]: () => placement.onModalScreenWindow(),
  });
  view.listenTo(attention.events, { uncover: () => placement.uncoverChats() });
  view.listenTo(eventBus, {
    [APP_EVENTS.APP_WINDOW_INACTIVE]: () => pushToTalk.handleWindowLostFocus(),
    [MVC_GLOBAL_EVENT.BEFORE_REDRAW]: () => placement.letPageRedraw(),
  });
}

function listenToServer({ view, call, updates }: CallParts): void {
  const { model } = view;
  view.listenTo(channel('socket-channel'), {
    [APP_EVENTS.UPDATE_CHAT]: (update) => updates.handleChatConferenceUpdate(update),
    [APP_EVENTS.CONFERENCE_MEDIA_MODIFY]: (order) => call.handleConferenceMediaModify(order),
  });
  view.listenTo(channel('socket-channel'), SOCKET_IS_BACK, () => {
    call.catchUpWithHands();
    refreshChat(String(model.get('roomID')));
  });
  view.listenTo(eventBus, {
    [APP_EVENTS.CONFERENCE_MOVED]: (notice) => view.handleConferenceMove(notice),
    [APP_EVENTS.CONFERENCE_UPDATE]: (answer) => updates.handleUpdateModel(answer),
    [APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT]: (answer) => updates.handleConferenceParticipantAnswer(answer),
    [APP_EVENTS.CONFERENCE_RECORD]: (notice) => updates.handleConferenceRecording(notice),
  });
  view.listenTo(channel('conference-channel'), `${model.get('roomID')}:conference:duration`, (duration) =>
    view.handleConferenceDuration(duration),
  );
}

function listenToTools({ view, call, modes }: CallParts): void {
  view.listenTo(eventBus, {
    [APP_EVENTS.CONFERENCE_SWITCH_PARTICIPANT_VIDEO]: (member) => {
      if (member === view.selectedMember) view.renderVideoStream();
    },
    [APP_EVENTS.CHAT_MODEL_UPDATED]: () => view.screens.followChat(),
    [APP_EVENTS.CALL_TOOLS_SCREEN_SHARE]: (isWanted) => call.sharing.toggleScreenShare(isWanted),
    [APP_EVENTS.CALL_TOOLS_ADD_USERS]: () => view.addUsers(),
    [APP_EVENTS.CALL_TOOLS_TOGGLE_HIDE_PARTICIPANTS]: (isHiding) => view.screens.renderConferenceParticipants(isHiding),
    [APP_EVENTS.CALL_TOOLS_TOGGLE_MOSAIC]: (isMosaic) => modes.toggleMosaicVideo(isMosaic),
    [APP_EVENTS.CALL_TOOLS_TOGGLE_FULL_SCREEN]: (event, isForced) => modes.handleToggleFullVideo(event, isForced),
    // One name for two wishes: whoever asks for control lets go first of what is controlled already.
    [APP_EVENTS.CONFERENCE_REMOTE_CONTROL_REQUEST]: (request) => {
      call.remoteControl.stopRemoteControl();
      call.remoteControl.handleRemoteControlRequest(request);
    },
  });
}
