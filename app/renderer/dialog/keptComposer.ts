import type { DialogKeyboardView } from '../composer';
import { APP_EVENTS, eventBus } from '../core/bus';
import type { ChatModel } from '../records/chats';

let kept: DialogKeyboardView | undefined;

/** The composer outlives its dialog, with all that is written and attached, until the next dialog opens or a logout. */
export function keepComposer(composer: DialogKeyboardView): void {
  kept?.remove();
  kept = composer;
  composer.$el.detach();
  composer.listenTo(eventBus, `${APP_EVENTS.USER_LOGOUT} ${APP_EVENTS.FORCED_LOGOUT}`, () => {
    if (kept === composer) takeComposer();
  });
}

/** The kept composer goes to a dialog of its own chat, with the same rights, and ends at any other. */
export function takeComposer(chat?: ChatModel): DialogKeyboardView | undefined {
  const composer = kept;
  kept = undefined;
  if (chat && composer?.roomID === chat.roomID && composer.isReadOnly === chat.isReadOnlyChat()) {
    composer.setActualData({ chat });
    return composer;
  }
  composer?.remove();
}
