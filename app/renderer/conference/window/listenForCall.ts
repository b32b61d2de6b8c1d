import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import type { PushToTalk } from '../placement/PushToTalk';
import type { ViewModes } from '../placement/ViewModes';
import type { WindowPlacement } from '../placement/WindowPlacement';
import type { RunningCall } from '../session/RunningCall';
import type { CallWindow } from './CallWindow';

interface CallParts {
  view: CallWindow;
  call: RunningCall;
  placement: WindowPlacement;
  modes: ViewModes;
  pushToTalk: PushToTalk;
}

/** What changes the look of a running call's window, and who answers it. The call hears the server itself. */
export function listenForCall(parts: CallParts): void {
  listenToRecords(parts);
  listenToPage(parts);
  listenToTools(parts);
}

function listenToRecords({ view, call, placement, modes }: CallParts): void {
  const { state, model } = view;
  view.listenTo(state, {
    'change:isFullVideo': () => modes.toggleFullVideo(),
    'change:isMosaicVideo': () => modes.showLayout(),
    'change:fullScreen': () => {
      call.documents.showSharedDocument();
      eventBus.trigger(APP_EVENTS.CALL_MODAL_CHANGE);
    },
    'change:stageDocument': () => {
      call.documents.showSharedDocument();
      call.remoteControl.handleToggleVideoBorder();
    },
    'change:screenSharingParticipants': (_state, sharing) =>
      call.documents.followScreens(state.previous('screenSharingParticipants') ?? [], sharing),
    'change:isToolsVisible': () => call.remoteControl.onToolsVisibilityStateChange(),
    'change:remoteControl': () => call.remoteControl.handleToggleVideoBorder(),
  });
  view.listenTo(model, {
    'change:name': () => view.showName(),
    // After that of the room, with which the chats have followed.
    'change:typeUnion': () => view.handleConferenceMove(),
  });
  const showSelected = () => {
    // It is about whoever was shown before.
    view.screens.removeMenu();
    view.renderVideoStream();
  };
  view.listenTo(model.members, {
    'change:selected': (member) => member.get('selected') && showSelected(),
    'add remove': () => view.handlePeopleChange(),
    'select:nobody': showSelected,
    'change:selected:media change:selected:userData': () => view.renderVideoStream(),
  });
  view.listenTo(appStateManager.state, { 'change:chat': () => placement.handleRoomChange() });
  view.listenTo(appStateManager.state.get('infoPanel'), { change: () => placement.handleInfoPanelStateChange() });
}

function listenToPage({ view, placement, pushToTalk }: CallParts): void {
  view.listenTo(channel('app-channel'), {
    [APP_EVENTS.APP_MEDIA_PERMISSION_MICROPHONE_CHANGED]: () => view.screens.renderTools(),
    [APP_EVENTS.APP_MEDIA_PERMISSION_CAMERA_CHANGED]: () => view.screens.renderTools(),
    [APP_EVENTS.APP_COLLAPSE_CALL_VIEW]: () => placement.onSmallScreen(),
    [APP_EVENTS.APP_MODAL_CALL_VIEW]: (hook) => view.toggleModal(hook),
    [APP_EVENTS.APP_EXPAND_CALL_VIEW]: () => view.onFullScreen(),
    [APP_EVENTS.CALL_CHAT_OPENED]: () => placement.onModalScreenWindow(),
  });
  view.listenTo(channel('conference-channel'), `${view.model.get('roomID')}:conference:duration`, (duration) =>
    view.handleConferenceDuration(duration),
  );
  view.listenTo(attention.events, { uncover: () => placement.uncoverChats() });
  view.listenTo(eventBus, {
    [APP_EVENTS.APP_WINDOW_INACTIVE]: () => pushToTalk.handleWindowLostFocus(),
    [MVC_GLOBAL_EVENT.BEFORE_REDRAW]: () => placement.letPageRedraw(),
  });
}

function listenToTools({ view, call, modes }: CallParts): void {
  view.listenTo(eventBus, {
    [APP_EVENTS.CONFERENCE_SWITCH_PARTICIPANT_VIDEO]: (member) => {
      if (member === view.selectedMember) view.renderVideoStream();
    },
    [APP_EVENTS.CHAT_MODEL_UPDATED]: () => view.screens.followChat(),
    [APP_EVENTS.CALL_TOOLS_SCREEN_SHARE]: (isWanted) => call.shareScreen(isWanted),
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
