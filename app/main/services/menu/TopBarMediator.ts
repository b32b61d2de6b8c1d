/*
 * Carries update events to the menu and redraw requests to the page. The menu initializes it after
 * building its items, and each update state then changes the menu, which in turn calls back here
 * to have the title bar drawn again.
 */
import type { Contents, Off } from '../../../runtime/api';
import { IpcTopBarEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator, sendToPage, UpdaterEvent, UpdateServiceEvent, type UpdateState } from '../../shell/channels';
import { inject, injectable, TYPES } from '../../shell/container';
import type { TopBarMenu } from './TopBarMenu';

/**
 * A state absent from this list would leave the menu on the item of the state before.
 */
const UPDATE_STATES: UpdateState[] = [
  UpdaterEvent.UpdateNotAvailable,
  UpdaterEvent.UpdateAvailable,
  UpdaterEvent.UpdateDownloaded,
  UpdaterEvent.Error,
  ...Object.values(UpdateServiceEvent),
];

/** Keeps the menu's update items in step with the updater, and the title bar in step with the menu. */
@injectable()
export class TopBarMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.TopBarMenu) private readonly menu: TopBarMenu,
  ) {
    super(logger, 'Top bar');
  }

  protected listen(): Off[] {
    // The name of the event is itself the state, so a payload is not looked at. The base class
    // receives one unsubscribe function per state.
    return UPDATE_STATES.map((state) => this.channels.on(state, () => this.menu.setUpdateMenuState(state)));
  }

  emitRenderTitleBar(page: Contents): void {
    sendToPage(page, IpcTopBarEvent.renderTopBar);
  }
}
