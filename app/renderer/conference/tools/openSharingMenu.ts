/*
 * Builds the menu of things to share and opens it below the clicked tool. The entries are put
 * together once, from the call state at that moment: the screen, a collaboration document and,
 * while docSharingId is set, a way to stop that document. The opened component goes back to the
 * caller, which gets undefined when the call has no chat.
 */
import $ from 'jquery';
import type { ConferenceStateModel } from '../../call-engine';
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  type ContextMenuItem,
  ContextMenuModel,
  INNER_OFFSETS,
  MENU_ICON_OPTIONS,
} from '../../components/context-menu';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { collaborationMenuItem, hasSuiteDocuments } from '../../documents';
import { stopOwnDocument } from '../sharing';

/** Besides the screen, a new document can be shown in the call. It is made in the call's chat. */
export function hasSharingMenu(state: ConferenceStateModel): boolean {
  return Boolean(state.get('chatModel')) && hasSuiteDocuments();
}

export function openSharingMenu(tool: Element, state: ConferenceStateModel): ContextMenuComponent | undefined {
  const { chatModel, confId, docSharingId, isScreenShared } = state.attributes;
  if (!chatModel) return undefined;
  // The titles are worked out here, so a screen that starts or stops while the menu is open does
  // not change them.
  const screenKey = isScreenShared ? 'conference-tools-tooltip-stop-screen-sharing' : 'screen-sharing';
  const items: ContextMenuItem[] = [
    {
      option: 'screen-sharing',
      title: localizationManager.get(screenKey),
      icon: { iconType: 'screen-shared', iconNamespace: 'conferenceTools' },
      // One event serves both starting and stopping; isScreenShared changes only the title above.
      action: () => eventBus.trigger(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE),
    },
    collaborationMenuItem(chatModel, confId),
  ];
  if (docSharingId) {
    items.push({
      option: 'stop-sharing-document',
      title: localizationManager.get('stop-sharing-document'),
      icon: {
        iconType: 'share-document-off-indicator',
        iconNamespace: 'conferenceToolsMini',
        iconOptions: MENU_ICON_OPTIONS,
      },
      // Hands over the state itself, not the docSharingId read at opening.
      action: () => stopOwnDocument(state),
    });
  }
  const model = new ContextMenuModel({
    items,
    $targetEl: $(tool as HTMLElement),
    position: CONTEXT_MENU_POSITION.BOTTOM,
    width: CONTEXT_MENU_WIDTH.LARGE,
    innerOffsets: INNER_OFFSETS.WITH_OFFSETS,
  });
  return new ContextMenuComponent({ model }).open();
}
