import type Backbone from 'backbone';
import type { ShownView } from '../../components/view';
import { injector } from '../../core/injector';
import type { ConferenceModel } from '../conference/ConferenceModel';
import type { ConferenceStateModel } from '../conference/ConferenceStateModel';

/** The window of the running call. One serves all calls: it is rendered for each, and removed at its end. */
export interface ConferenceWindow {
  isRendered: boolean;
  state: ConferenceStateModel;
  /** Opens the devices and joins the media session. Rejects when that fails, or when the window is removed meanwhile. */
  initConference(call: { model: ConferenceModel; isCallAnswer: boolean }): Promise<unknown>;
  render(): unknown;
  remove(): unknown;
  /** Leaves the call through `close` of its state. */
  closeConference(): void;
  /** Docks it in its small container. */
  onSmallScreen(): void;
  isModalModeAvailable(): boolean;
  toggleNewGroup(isOpen: boolean): void;
}

/** What shows while a call rings or is dialled. Raises "answer" when the user takes it. */
export interface CallRequest extends Backbone.Events {
  render(): unknown;
  /** As its own button does: takes the call. */
  startIncomingAudioCall(): void;
  /** As its own button does: refuses or cancels a call that is not answered yet, says so, and removes itself. */
  close(): void;
  remove(): unknown;
}

interface MediaSettingsOptions {
  isSingleSetting: true;
  active: 'media';
  onSubmit?: () => void;
}

/** The screens that the call manager opens. They lie on higher floors, so the start-up hands them in by key. */
export interface CallScreens {
  /** The window and the media session are loaded by the first call. */
  loadConferenceView(): Promise<new (options: { conferenceState: ConferenceStateModel }) => ConferenceWindow>;
  CallRequestView: new (options: { model: ConferenceModel; onClose(): void }) => CallRequest;
  loadSettingsView(): Promise<new (options: MediaSettingsOptions) => ShownView>;
}

declare module '../../core/injector' {
  interface PageServices {
    'call.screens': CallScreens;
  }
}

export function callScreens(): CallScreens {
  return injector.get('call.screens');
}
