/*
 * Places views in and over the conference window and takes them away again. The owner keeps them
 * by name; here the former view is removed before its successor is registered, so a repeated call
 * replaces it. The fake board is put inside the window, while an alert goes to the page itself.
 */
import $ from 'jquery';
import { ConfirmModalView } from '../../components/popup';
import type { ChildView } from '../../components/view';
import { localizationManager } from '../../core/i18n';
import { ScreenSharingFakeBoardView } from '../sharing';
import { createGroupEditor } from '../updates/createGroupEditor';
import type { CallWindow } from './CallWindow';

type Screen = ChildView & { el: Element; render(): unknown };

interface ScreenOwner extends Pick<CallWindow, 'model' | 'state' | 'conference' | '$'> {
  setSubview(name: string, view: ChildView): void;
  removeSubview(name: string): void;
}

/** The views inside the conference window. Of each kind there is one: a new one takes the place of the last. */
export class CallScreens {
  constructor(private readonly owner: ScreenOwner) {}

  /** Before the window is drawn anew. What floats over the page stays. */
  removeInner(): void {
    this.owner.removeSubview('screenSharingFakeBoardView');
  }

  end(): void {}

  renderHeader(): void {}

  renderTools(): void {}

  renderConferenceParticipants(_isHidingSilent = false): void {}

  toggleMemberActiveClass(_id: string, _isTalking: boolean): void {}

  renderInfoPanel(): void {}

  removeInfoPanel(): void {}

  /**
   * The condition is handed on as a function, which lets the board ask for it again later.
   */
  renderScreenSharingFakeBoard(getRenderCondition: () => boolean): void {
    const options = { conferenceViewState: this.owner.state, getRenderCondition };
    this.place('screenSharingFakeBoardView', '.js-current-participant', () => new ScreenSharingFakeBoardView(options));
  }

  removeMenu(): void {
    this.owner.removeSubview('menuView');
  }

  /**
   * No chat is given, so createGroupEditor describes the group to the dialog by the call's own
   * attributes.
   */
  addUsers(): void {
    this.owner.removeSubview('addUsersView');
    const editor = createGroupEditor(this.owner.model);
    this.owner.setSubview('addUsersView', editor);
    editor.render();
  }

  showAlertModal(titleKey: string, messageKey: string): void {
    this.owner.removeSubview('alertDialogView');
    const alert = new ConfirmModalView({
      title: localizationManager.get(titleKey),
      message: localizationManager.get(messageKey),
      isAlert: true,
    });
    this.owner.setSubview('alertDialogView', alert);
    // Appended outside the window's own elements, so drawing those anew does not take the alert
    // along.
    $('#page').append(alert.render().el);
  }

  /**
   * Takes a function so that the former view is gone before the new one is built. The element is
   * put into its holder before render, which can then rely on its place in the document. If no
   * element matches the holder, append does nothing: the view is registered and rendered, but
   * stays out of the page.
   */
  private place(name: string, holder: string, create: () => Screen): void {
    this.owner.removeSubview(name);
    const screen = create();
    this.owner.setSubview(name, screen);
    this.owner.$(holder).append(screen.el);
    screen.render();
  }
}
