import { debounce } from 'underscore';
import type { ConferenceMemberModel } from '../../call-engine';
import { CONTEXT_MENU_POSITION } from '../../components/context-menu';
import type { ChildView } from '../../components/view';
import { tell } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';
import { ConferenceInfoPanelView } from '../panel';
import { ConferenceParticipantMenuView } from '../participant-menu';
import { ConferenceParticipantsView } from '../participants';
import { ScreenSharingFakeBoardView } from '../sharing';
import { ConferenceHeaderView } from '../tools';
import { createGroupEditor } from '../updates/createGroupEditor';
import type { CallWindow } from './CallWindow';

const MENU_DEBOUNCE_MS = 100;
const INNER_SCREENS = [
  'conferenceHeaderView',
  'conferenceParticipantsView',
  'infoPanel',
  'menuView',
  'screenSharingFakeBoardView',
];

type Screen = ChildView & { el: Element; render(): unknown };
type MenuOpener = ((event: JQuery.TriggeredEvent, member: ConferenceMemberModel) => void) & { cancel(): void };

interface ScreenOwner extends Pick<CallWindow, 'model' | 'state' | 'conference' | '$'> {
  setSubview(name: string, view: ChildView): void;
  getSubview(name: string): ChildView | undefined;
  removeSubview(name: string): void;
}

/** The views inside the conference window. Of each kind there is one: a new one takes the place of the last. */
export class WindowScreens {
  /** By user, so that a second click on one member does not swallow the first on another. */
  private readonly debouncedFuncs = new Map<unknown, MenuOpener>();

  private isHidingSilent?: boolean;

  constructor(private readonly owner: ScreenOwner) {}

  /** Before the window is drawn anew. What floats over the page stays. */
  removeInner(): void {
    for (const name of INNER_SCREENS) this.owner.removeSubview(name);
  }

  /** Nothing that was clicked in this call may open in the next. */
  end(): void {
    for (const opener of this.debouncedFuncs.values()) opener.cancel();
    this.debouncedFuncs.clear();
  }

  renderHeader(): void {
    const { model, state, conference } = this.owner;
    if (!conference) return;
    const create = () => new ConferenceHeaderView({ model, state, conference });
    this.place('conferenceHeaderView', '.js-conference-header', create);
  }

  renderTools(): void {
    (this.owner.getSubview('conferenceHeaderView') as ConferenceHeaderView | undefined)?.renderTools();
  }

  /** The chat may become known only later, and with it whether it hides whoever is neither heard nor seen. */
  followChat(): void {
    const isHiding = Boolean(this.owner.state.get('chatModel')?.get('room')?.hideUsersWithoutAudioVideo);
    if (isHiding !== this.isHidingSilent) this.renderConferenceParticipants(isHiding);
  }

  renderConferenceParticipants(isHideUsersWithoutAudioVideo = false): void {
    const { model, state, conference } = this.owner;
    this.isHidingSilent = isHideUsersWithoutAudioVideo;
    if (!conference) return;
    this.place('conferenceParticipantsView', '.js-conference-participants', () => {
      return new ConferenceParticipantsView({
        model,
        members: model.members,
        conference,
        state,
        isHideUsersWithoutAudioVideo,
      });
    });
  }

  toggleMemberActiveClass(id: string, isTalking: boolean): void {
    const grid = this.owner.getSubview('conferenceParticipantsView') as ConferenceParticipantsView | undefined;
    grid?.toggleMemberActiveClass(id, isTalking);
  }

  renderInfoPanel(): void {
    const { model, state } = this.owner;
    this.place('infoPanel', '.js-conference-info-panel', () => new ConferenceInfoPanelView({ model, state }));
  }

  removeInfoPanel(): void {
    this.owner.removeSubview('infoPanel');
  }

  renderScreenSharingFakeBoard(getRenderCondition: () => boolean): void {
    const options = { conferenceViewState: this.owner.state, getRenderCondition };
    this.place('screenSharingFakeBoardView', '.js-current-participant', () => new ScreenSharingFakeBoardView(options));
  }

  renderContextMenu(event: JQuery.TriggeredEvent, member: ConferenceMemberModel): void {
    const id = member.get('userId');
    const opener: MenuOpener =
      this.debouncedFuncs.get(id) ?? debounce((...click) => this.openMenu(...click), MENU_DEBOUNCE_MS);
    this.debouncedFuncs.set(id, opener);
    opener(event, member);
  }

  removeMenu(): void {
    this.owner.removeSubview('menuView');
  }

  addUsers(): void {
    this.owner.removeSubview('addUsersView');
    const editor = createGroupEditor(this.owner.model, this.owner.state.get('chatModel'));
    this.owner.setSubview('addUsersView', editor);
    editor.render();
  }

  showAlertModal(titleKey: string, messageKey: string): void {
    void tell({
      title: localizationManager.get(titleKey),
      message: localizationManager.get(messageKey),
      isAlert: true,
    });
  }

  private openMenu(event: JQuery.TriggeredEvent, model: ConferenceMemberModel): void {
    this.removeMenu();
    const { owner } = this;
    const menu = new ConferenceParticipantMenuView({
      model,
      event,
      el: owner.$('.js-current-participant .conference-drop-menu')[0],
      conference: owner.model,
      conferenceState: owner.state,
      $targetEl: owner.$('.conference-window__current-participant .js-drop-down-menu'),
      position: CONTEXT_MENU_POSITION.TOP,
      isCurrentParticipant: true,
    });
    owner.setSubview('menuView', menu);
    menu.render();
  }

  private place(name: string, holder: string, create: () => Screen): void {
    this.owner.removeSubview(name);
    const screen = create();
    this.owner.setSubview(name, screen);
    this.owner.$(holder).append(screen.el);
    screen.render();
  }
}
