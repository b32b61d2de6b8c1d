import { hostIpcHelpers } from '../../core/host';

/** The application's icons that can carry the unread badge, and the host's operations on each. */
export const BADGE_ICONS = {
  tray: {
    title: 'system-settings-tray-badge',
    getStyle: hostIpcHelpers.getTrayBadgeSettings,
    getDefaultStyle: hostIpcHelpers.getDefaultTrayBadgeStyle,
    getPreview: hostIpcHelpers.getTrayPreview,
    updateStyle: hostIpcHelpers.updateTrayBadgeStyle,
  },
  taskbar: {
    title: 'system-settings-taskbar-badge',
    getStyle: hostIpcHelpers.getTaskbarBadgeSettings,
    getDefaultStyle: hostIpcHelpers.getDefaultTaskbarBadgeStyle,
    getPreview: hostIpcHelpers.getTaskbarPreview,
    updateStyle: hostIpcHelpers.updateTaskbarBadgeStyle,
  },
};

export type BadgeIcon = keyof typeof BADGE_ICONS;
