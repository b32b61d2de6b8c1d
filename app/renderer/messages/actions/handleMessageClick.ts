import { openNerloDocument } from '../../documents';
import { isUnsent } from '../../message-actions';
import { MESSAGE_TYPE } from '../../records/messages';
import type { MessageActions } from './MessageActions';

interface ClickHandler {
  selector: string;
  run(actions: MessageActions, element: HTMLElement): unknown;
  /** While messages are selected, a click here only selects. */
  yieldsToSelection?: boolean;
  neverSelects?: boolean;
}

const HANDLERS_FUNCS: ClickHandler[] = [
  { selector: '.js-message-replied', run: (actions) => actions.onGoToMessage(), yieldsToSelection: true },
  { selector: '.js-show-contact-details', run: (actions) => actions.showContactModal(), yieldsToSelection: true },
  { selector: '.js-phone-call', run: (actions) => actions.handlePhoneCall(), yieldsToSelection: true },
  {
    selector: '.js-forwarded-user',
    run: (actions) => actions.showProfilePopup(actions.model.get('forwardFromUserId')),
  },
  { selector: '.text--highlight', run: (actions, mention) => actions.handleMentionClick(mention) },
  {
    selector: '.js-message-sender:not(.message__user--disabled)',
    run: (actions) => actions.showProfilePopup(actions.model.get('user')?._id),
  },
  { selector: '.js-go-to-chat', run: (actions) => actions.onGoToDesiredMessage(), neverSelects: true },
  { selector: '.js-repeat-send', run: (actions) => actions.repeatMessage(), neverSelects: true },
  {
    selector: '.js-open-nerloDocument',
    run: ({ model }) => openNerloDocument(model.get('nerloDocument') ?? {}),
    yieldsToSelection: true,
  },
  { selector: '.js-hashtag', run: (actions, tag) => actions.handleHashTagClick(tag) },
];

/** The first selected message is picked by a click beside what it says; after that, a click anywhere will do. */
function startsSelection(path: HTMLElement[], { model }: MessageActions): boolean {
  const type = model.get('type');
  const opensContent = type !== MESSAGE_TYPE.TEXT && type !== MESSAGE_TYPE.STICKER;
  if (opensContent && path.some((element) => element.matches('.message-forward__item'))) return false;
  return !path.some((element) => element.matches('.message__message-text, .message__time, .message__user'));
}

export function handleMessageClick(event: JQuery.TriggeredEvent, actions: MessageActions): void {
  // The path, because what was clicked may have been drawn anew by now.
  const wholePath = event.originalEvent?.composedPath() ?? [event.target];
  const path = wholePath.slice(0, wholePath.indexOf(event.currentTarget)) as HTMLElement[];
  const find = (selector: string) => path.find((element) => element.matches(selector));
  const isSelecting = actions.selection.length > 0;

  const handler = HANDLERS_FUNCS.find(({ selector }) => find(selector));
  if (handler && !(isSelecting && handler.yieldsToSelection))
    handler.run(actions, find(handler.selector) as HTMLElement);
  if (find('a')) event.stopPropagation();
  if (handler?.neverSelects || find('a[href], .js-reactions')) return;
  if (!isSelecting && (handler || !startsSelection(path, actions))) return;

  const isMarkingText = getSelection()?.type === 'Range';
  // A double click selects, and takes nothing back.
  const isSecondHalf = (event.originalEvent as MouseEvent | undefined)?.detail === 2;
  if (!isUnsent(actions.model) && !isMarkingText && !isSecondHalf) actions.selectMessage();
}
