import type Backbone from 'backbone';
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  type ContextMenuItem,
  ContextMenuModel,
} from '../../components/context-menu';
import { keepFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { CHAT_TYPES } from '../../core/consts';
import { checkStatusAdmin } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { Event, Inject } from '../../core/mvc';
import type { CallManagerFace } from '../../records/calls';
import conferenceFinishTemplate from './conferenceFinishTemplate.hbs';
import './ConferenceFinishView.css';

interface ConferenceFinishOptions {
  conference: Backbone.Model;
  roomID?: string | null;
  /** Width in pixels. */
  size?: number;
  /** Where a menu would not be seen, an administrator leaves like everybody else. */
  hasNoMenu?: boolean;
}

const ORIGINAL_SIZE = 45;

interface FinishData {
  width: number;
  height: number;
  isPrivate: boolean;
  isAdminUser: boolean;
}

/** The red button that leaves the call. An administrator of a group's call may also end it for everybody. */
@View({ tagName: 'span' })
export class ConferenceFinishView extends BaseView<undefined, ConferenceFinishOptions> {
  @Inject('call.manager') readonly callManager!: CallManagerFace;

  declare data: FinishData;

  initialize(): void {
    this.listenTo(this.options.conference, 'change:userStatus', this.render);
  }

  render(): this {
    this.removeSubview('menu');
    const { conference, size = ORIGINAL_SIZE } = this.options;
    this.data = {
      width: size,
      height: size,
      isPrivate: conference.get('typeUnion') === CHAT_TYPES.PRIVATE,
      isAdminUser: checkStatusAdmin(conference.get('userStatus')),
    };
    keepFocus(this.el, () => this.$el.html(conferenceFinishTemplate({ ...this.data, hasMenu: this.hasMenu })));
    this.$el.addClass('call-finish');
    return this;
  }

  @Event('click')
  handleConferenceFinish(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    if (this.hasMenu) this.renderContextMenu(event);
    else this.finishConferenceCall();
  }

  renderContextMenu({ clientX, clientY }: JQuery.TriggeredEvent): void {
    this.removeSubview('menu');
    const model = new ContextMenuModel({
      items: this.getItems(),
      $targetEl: this.$el,
      cursorPosition: { clientX, clientY },
      position: CONTEXT_MENU_POSITION.BOTTOM,
      width: CONTEXT_MENU_WIDTH.MIDDLE,
    });
    this.registerSubview('menu', new ContextMenuComponent({ model }).open());
  }

  finishConferenceCall(): void {
    this.callManager.finishConference({ roomID: this.roomID });
  }

  cancelConferenceCall(): void {
    this.callManager.cancelConference({ roomID: this.roomID });
  }

  /** Where the call is now: a private one may have become a group's since the button was made. */
  private get roomID(): string | null | undefined {
    return this.options.conference.get('roomID') ?? this.options.roomID;
  }

  private get hasMenu(): boolean {
    return !this.options.hasNoMenu && !this.data.isPrivate && this.data.isAdminUser;
  }

  private getItems(): ContextMenuItem[] {
    return [
      {
        option: 'leave-conference',
        title: localizationManager.get('conference-tools-tooltip-leave-call'),
        icon: { iconType: 'leave-conference', iconNamespace: 'callDropMenu' },
        isDanger: true,
        action: () => this.finishConferenceCall(),
      },
      {
        option: 'close-conference',
        title: localizationManager.get('conference-tools-drop-menu-drop-all-participants'),
        icon: { iconType: 'close-conference', iconNamespace: 'callDropMenu' },
        isDanger: true,
        action: () => this.cancelConferenceCall(),
      },
    ];
  }
}
