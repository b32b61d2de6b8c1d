import { SafeMarkup } from '../../../ui/icon';
import { APP_EVENTS, channel } from '../../core/bus';
import { beginningOf, formatForReading, getMetadataFromUrls, type TextEntity } from '../../core/helpers';
import { getFlatMetadataUrls, type MessageModel } from '../../records/messages';

interface Formatted {
  text: string;
  entities?: TextEntity[];
  markup: SafeMarkup;
  /** The addresses in the text, one a line. */
  urls: string;
}

// Kept with the record rather than the view: a row that scrolls back into sight is drawn by a new view.
const formatted = new WeakMap<object, Formatted>();
const lookedUp = new WeakMap<MessageModel, string>();

function format(owner: object, text: string, entities?: TextEntity[]): Formatted {
  const known = formatted.get(owner);
  if (known?.text === text && known.entities === entities) return known;
  const markup = new SafeMarkup(formatForReading(text, [...(entities ?? [])]));
  const hasLinks = markup.string.includes('<a href');
  const urls = hasLinks ? [...new Set(getFlatMetadataUrls(text, [...(entities ?? [])]))].join('\n') : '';
  const fresh = { text, entities, markup, urls };
  formatted.set(owner, fresh);
  return fresh;
}

const formatOwn = (model: MessageModel) => format(model, model.getMessage(), model.get('entities'));

export function formattedText(model: MessageModel): SafeMarkup {
  return formatOwn(model).markup;
}

export function formattedQuote(model: MessageModel, text: string): SafeMarkup {
  const quoted = model.get('repliedMessage') ?? {};
  return format(quoted, beginningOf(text), quoted.entities).markup;
}

/** Looks a text's preview up whenever its links have changed. It arrives as the model's `metadata`. */
export function preparePreview(model: MessageModel): void {
  const { urls } = formatOwn(model);
  if (urls === (lookedUp.get(model) ?? '')) return;
  lookedUp.set(model, urls);
  model.unset('metadata', { silent: true });
  if (!urls) return;

  channel('chats-channel').trigger(APP_EVENTS.MESSAGE_HAVE_PREVIEW, model.id);
  let isDrawing = true;
  getMetadataFromUrls(urls.split('\n'), (metadata) => {
    if (lookedUp.get(model) === urls) model.set({ metadata }, { silent: isDrawing });
  });
  isDrawing = false;
}
