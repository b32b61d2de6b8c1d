import type { ContextMenuItem } from '../../components/context-menu';
import { localizationManager } from '../../core/i18n';
import { collaborationMenuItem, hasDocumentStorage } from '../../documents';
import type { ChatModel } from '../../records/chats';

const FILE_KINDS = [
  { option: 'upload-media', titleKey: 'photo-or-video', iconType: 'photo', accept: 'video/*,image/*' },
  { option: 'upload-file', titleKey: 'file', iconType: 'file', accept: '*/*' },
  { option: 'upload-audio', titleKey: 'audio-file', iconType: 'audio', accept: 'audio/*' },
];

interface UploadActions {
  uploadFile(accept: string): unknown;
  sendLocation(): unknown;
}

function entry(option: string, titleKey: string, iconType: string, action: () => unknown): ContextMenuItem {
  return { option, title: localizationManager.get(titleKey), icon: { iconType, iconNamespace: 'media' }, action };
}

export function uploadMenuItems(chat: ChatModel, { uploadFile, sendLocation }: UploadActions): ContextMenuItem[] {
  return [
    ...(hasDocumentStorage() ? [collaborationMenuItem(chat)] : []),
    ...FILE_KINDS.map(({ option, titleKey, iconType, accept }) =>
      entry(option, titleKey, iconType, () => uploadFile(accept)),
    ),
    entry('upload-location', 'location', 'location', sendLocation),
  ];
}
