import type Backbone from 'backbone';
import type {
  Conference,
  ConferenceMemberModel,
  ConferenceModel,
  ConferenceStateModel,
  Participant,
} from '../../call-engine';

interface InnerScreens {
  followChat(): void;
  renderConferenceParticipants(isHidingSilent?: boolean): void;
  toggleMemberActiveClass(id: string, isTalking: boolean): void;
  renderScreenSharingFakeBoard(getRenderCondition: () => boolean): void;
  removeMenu(): void;
  renderTools(): void;
  /** Both texts are dictionary keys. */
  showAlertModal(titleKey: string, messageKey: string): void;
}

/** What the parts of the conference window know of it, and ask of each other through it. */
export interface CallWindow extends Pick<Backbone.View, 'listenTo'> {
  readonly el: HTMLElement;
  readonly state: ConferenceStateModel;
  readonly model: ConferenceModel;
  /** That of the media session, from the join to the end of the call. */
  readonly conference?: Conference;
  readonly selectedMember?: ConferenceMemberModel;
  /** From the first drawing to the end of the call. */
  readonly isRendered: boolean;
  $(selector: string): JQuery;

  readonly screens: InnerScreens;

  handleMediaChanged(participant?: Participant): void;
  renderVideoStream(): void;
  /** Leaves the large picture to somebody else, if it is the participant's, whose screen is no longer shared. */
  giveWay(participant: Participant): void;
  /** That of the call, for who hears the page. */
  showName(): void;
  updateParticipantsNumber(): void;
  /** Somebody has come into the media session or left it. */
  handlePeopleChange(): void;
  handleConferenceDuration(durationMs: number): void;
  /** A private call has become a group's. */
  handleConferenceMove(): void;

  /** These three do nothing while a new group is being made over the call. */
  onFullScreen(): void;
  toggleModal(hook?: string): void;
  addUsers(): void;
  handleEscapeKeyPressed(): void;
  toggleMosaicVideo(isMosaic?: boolean): void;
  toggleConferenceTools(): void;
  /** What a change of placement adds to the state when it ends push-to-talk. */
  disableTemporaryMicrophone(): { microphone?: false; tempMicrophoneEnabled?: false };
  stopToggleAnimation(): void;
  handleToggleVideoBorder(): void;
  toggleVideoBorder(isHighlighted: boolean): void;
  handleCover(isCovered: boolean): void;
  /** A double click, a right click and Escape are then meant for the peer's computer alone. */
  readonly isSteering: boolean;
  /** Emptied by somebody else, its container has taken the window's handlers away. */
  reviveAfterEmptying(): void;
}
