/*
 * Builds context menu entries for documents: a submenu of ways to start a new one, an entry that
 * converts a message's file, and a submenu that acts on a document already in a message. Building
 * an entry starts no document work; the chat, message or record is held in a closure and used when
 * the entry's action runs. The convert and management options, and those in the management
 * submenu, match the keys of `documentMenuRules`, so renaming one here means renaming it there
 * too.
 */
import type { IconRecord } from '../../../ui/icon';
import type { ContextMenuItem } from '../../components/context-menu';
import { NERLODOCUMENT_TYPES, OMBRA_MODULES } from '../../core/consts';
import { checkAvailabilityOmbraModules } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { ChatModel } from '../../records/chats';
import type { MessageModel } from '../../records/messages';
import { copyLinkToNerloDocument } from './copyLinkToNerloDocument';
import { convertToDocument, createDocument, uploadDocumentFromDevice } from './obtainDocument';
import { openDocumentInOmbra } from './openDocumentInOmbra';
import { openNerloDocument } from './openNerloDocument';

const { TEXT, TABLE, PRESENTATION, SCHEME } = NERLODOCUMENT_TYPES;

const NEW_DOCUMENTS = [
  { kind: TEXT, option: 'document-text-create', titleKey: 'create-document' },
  { kind: TABLE, option: 'document-table-create', titleKey: 'create-table' },
  { kind: PRESENTATION, option: 'document-presentation-create', titleKey: 'create-presentation' },
  { kind: SCHEME, option: 'document-scheme-create', titleKey: 'create-scheme' },
];

/**
 * The type parameter keeps the literal type of `option`, so callers see the exact key and not just
 * a string. An entry without an action is a parent that only carries a submenu.
 */
function item<Option extends string>(
  option: Option,
  titleKey: string,
  icon: Omit<IconRecord, 'iconNamespace'>,
  action?: () => unknown,
) {
  return { option, title: localizationManager.get(titleKey), icon: { ...icon, iconNamespace: 'documents' }, action };
}

/** The ways to a new document. With a `conferenceId` it is sent at once, and shown in that call: every kind can be. */
export function collaborationMenuItem(chat: ChatModel, conferenceId?: string): ContextMenuItem {
  // Outside a call a scheme needs its module: with no `conferenceId` and the module unavailable,
  // three of the four kinds remain.
  const kinds = NEW_DOCUMENTS.filter(
    ({ kind }) => conferenceId || kind !== SCHEME || checkAvailabilityOmbraModules(OMBRA_MODULES.PINTEL),
  );
  const createItems = kinds.map(({ kind, option, titleKey }) => {
    const iconOptions = { docType: kind, NERLODOCUMENT_TYPES };
    const icon = { iconType: 'nerlo-document', iconModification: 'small', iconOptions };
    return item(option, titleKey, icon, () => createDocument(kind, chat, conferenceId));
  });
  const upload = () => uploadDocumentFromDevice(chat, conferenceId);
  const icon = { iconType: 'nerlo-document-extension', iconModification: 'stroke' };
  return {
    ...item('upload_document', 'document-for-collaboration', icon),
    submenu: [
      ...createItems,
      item('document-upload-from-device', 'download-from-device', { iconType: 'upload-document' }, upload),
    ],
  };
}

/** To be filtered by `documentMenuRules`, like the next. */
export function convertMenuItem(message: MessageModel, chat: ChatModel) {
  const convert = () => convertToDocument(message, chat);
  return item('transform-to-document', 'convert-to-document', { iconType: 'convert-to-document' }, convert);
}

export function managementMenuItem(message: MessageModel) {
  // A message without a document gives an empty record, for which `openNerloDocument` ends in the
  // no-access message. The three actions share this one reading, taken when the menu is built.
  const record = message.get('nerloDocument') ?? {};
  return {
    ...item('document-management', 'document-control', { iconType: 'nerlo-document-extension' }),
    submenu: [
      item('document-open-in-ombra', 'open-in-ombra', { iconType: 'nerlo-document-all-types' }, () =>
        openDocumentInOmbra(record.id ?? ''),
      ),
      item('document-open', 'open-document', { iconType: 'open-document' }, () => openNerloDocument(record)),
      item('document-copy', 'link-context-menu-item-copy-link', { iconType: 'copy-document' }, () =>
        copyLinkToNerloDocument(record),
      ),
    ],
  };
}
