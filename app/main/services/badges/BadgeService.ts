import { setTimeout as pause } from 'node:timers/promises';
import type { Image } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { type BadgeCount, BadgeInfoType, type BadgeStyle } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import { loggable } from '../../shell/logging/loggable';
import type { PersistentStorageService } from '../../shell/settings/PersistentStorageService';
import { JobQueue } from '../../shell/timing/JobQueue';
import type { BaseIconStrategy } from '../icons/BaseIconStrategy';
import { dataUrlOf } from '../pictures/dataUrlOf';

const PREVIEW = { delayMs: 500, sizePixels: 45, counts: [9, 99, 999] };

function formatCount(count: number): string {
  if (count > 99) return '99+';
  return count >= 1 ? String(Math.floor(count)) : '';
}

/** What is unread, on the tray and task bar icons. Each icon changes in the order of asking, so the last count stays. */
@injectable()
export class BadgeService {
  displayTrayCount = '';
  displayTaskbarCount = '';
  private readonly trayUpdates = new JobQueue();
  private readonly taskbarUpdates = new JobQueue();

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.IconStrategy) readonly iconStrategy: BaseIconStrategy,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.BadgeIpcMainMediator) _messages: unknown,
    @inject(TYPES.BadgeIpcMainInvokeMediator) _requests: unknown,
  ) {}

  get isSupportSettingUpTrayIcon(): boolean {
    return this.iconStrategy.isSupportsChangingTrayIcon;
  }

  get isSupportSettingUpTaskbarIcon(): boolean {
    return this.iconStrategy.isSupportsChangingTaskbarIcon;
  }

  get defaultTrayBadgeStyle(): BadgeStyle {
    return this.settings.getDefault('APP_TRAY_BADGE_STYLE');
  }

  get defaultTaskbarBadgeStyle(): BadgeStyle {
    return this.settings.getDefault('APP_TASKBAR_BADGE_STYLE');
  }

  get trayBadgeStyle(): BadgeStyle {
    return this.settings.get('APP_TRAY_BADGE_STYLE');
  }

  set trayBadgeStyle(style: BadgeStyle) {
    this.settings.set('APP_TRAY_BADGE_STYLE', style);
  }

  get taskbarBadgeStyle(): BadgeStyle {
    return this.settings.get('APP_TASKBAR_BADGE_STYLE');
  }

  set taskbarBadgeStyle(style: BadgeStyle) {
    this.settings.set('APP_TASKBAR_BADGE_STYLE', style);
  }

  get badgeInfoType(): BadgeInfoType {
    return this.settings.get('APP_BADGE_INFO_TYPE');
  }

  set badgeInfoType(type: BadgeInfoType) {
    this.settings.set('APP_BADGE_INFO_TYPE', type);
  }

  formatDisplayTrayCount(count: number): string {
    return formatCount(count);
  }

  formatDisplayTaskbarCount(count: number): string {
    return formatCount(count);
  }

  @loggable({ withArguments: true })
  updateBadgeCount({ chatCount, messageCount }: BadgeCount): void {
    const count = this.badgeInfoType === BadgeInfoType.UnreadChats ? chatCount : messageCount;
    this.displayTrayCount = this.formatDisplayTrayCount(count);
    this.displayTaskbarCount = this.formatDisplayTaskbarCount(count);
    for (const update of [this.renderTrayIcon(), this.renderTaskbarIcon()]) {
      update.catch((error) => this.logger.error('The unread badge cannot be drawn:', error));
    }
  }

  @loggable
  disableBadge(): void {
    this.updateBadgeCount({ chatCount: 0, messageCount: 0 });
  }

  @loggable({ withArguments: true })
  updateTrayBadgeStyle(style: BadgeStyle): Promise<Image> {
    this.trayBadgeStyle = style;
    return this.renderTrayIcon();
  }

  @loggable({ withArguments: true })
  updateTaskbarBadgeStyle(style: BadgeStyle): Promise<Image> {
    this.taskbarBadgeStyle = style;
    return this.renderTaskbarIcon();
  }

  @loggable
  getTrayBadgePreview(style = this.trayBadgeStyle): Promise<string[]> {
    return this.preview((text) => this.iconStrategy.createTrayIcon(text, style, PREVIEW.sizePixels));
  }

  getTaskbarBadgePreview(style = this.taskbarBadgeStyle): Promise<string[]> {
    return this.preview((text) => this.iconStrategy.createTaskbarIcon(text, style, PREVIEW.sizePixels));
  }

  private renderTrayIcon(): Promise<Image> {
    return this.trayUpdates.add(() => this.iconStrategy.setTrayIcon(this.displayTrayCount, this.trayBadgeStyle));
  }

  private renderTaskbarIcon(): Promise<Image> {
    return this.taskbarUpdates.add(() =>
      this.iconStrategy.setTaskbarIcon(this.displayTaskbarCount, this.taskbarBadgeStyle),
    );
  }

  private async preview(draw: (text: string) => Promise<Image>): Promise<string[]> {
    await pause(PREVIEW.delayMs);
    return (await Promise.all(PREVIEW.counts.map((count) => draw(formatCount(count))))).map(dataUrlOf);
  }
}
