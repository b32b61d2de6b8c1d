import $ from 'jquery';
import type { ConferenceStateModel } from '../../call-engine';
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  ContextMenuModel,
  INNER_OFFSETS,
} from '../../components/context-menu';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { collaborationMenuItem, hasDocumentStorage } from '../../documents';

/** Besides the screen, a new document can be shown in the call. It is made in the call's chat. */
export function hasSharingMenu(state: ConferenceStateModel): boolean {
  return Boolean(state.get('chatModel')) && hasDocumentStorage();
}

export function openSharingMenu(tool: Element, state: ConferenceStateModel): ContextMenuComponent | undefined {
  const { chatModel, confId } = state.attributes;
  if (!chatModel) return undefined;
  const model = new ContextMenuModel({
    items: [
      {
        option: 'screen-sharing',
        title: localizationManager.get('screen-sharing'),
        icon: { iconType: 'screen-shared', iconNamespace: 'conferenceTools' },
        action: () => eventBus.trigger(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE),
      },
      collaborationMenuItem(chatModel, confId),
    ],
    $targetEl: $(tool as HTMLElement),
    position: CONTEXT_MENU_POSITION.BOTTOM,
    width: CONTEXT_MENU_WIDTH.LARGE,
    innerOffsets: INNER_OFFSETS.WITH_OFFSETS,
  });
  return new ContextMenuComponent({ model }).open();
}
