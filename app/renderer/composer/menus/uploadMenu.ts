import type { ContextMenuItem } from '../../components/context-menu';
import { localizationManager } from '../../core/i18n';

const FILE_KINDS = [
  { option: 'upload-media', titleKey: 'photo-or-video', iconType: 'photo', accept: 'video/*,image/*' },
  { option: 'upload-file', titleKey: 'file', iconType: 'file', accept: '*/*' },
  { option: 'upload-audio', titleKey: 'audio-file', iconType: 'audio', accept: 'audio/*' },
];

export function uploadMenuItems(uploadFile: (accept: string) => void): ContextMenuItem[] {
  return FILE_KINDS.map(({ option, titleKey, iconType, accept }) => ({
    option,
    title: localizationManager.get(titleKey),
    icon: { iconType, iconNamespace: 'media' },
    action: () => uploadFile(accept),
  }));
}
