/*
 * Collects the template helpers in tables by subject and registers them with the Handlebars
 * runtime in one step. Helpers that read a hash or render a block take the engine's options
 * themselves, while shared functions with optional parameters are wrapped so that the options
 * don't reach them. Icons, translations and server addresses are looked up when a helper is
 * called, not when the module loads.
 */
import type { HelperOptions } from 'handlebars';
import Handlebars from 'handlebars/runtime';
import { SafeMarkup } from '../../../ui/icon';
import { appHelpers, escapeHtml } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { type CallOptions, type Helper, positional } from './helperTypes';
import { logicHelpers } from './logicHelpers';
import { formatChatMessage, highlightSearch, shortDuration, truncateMiddle } from './textHelpers';
import './templateHelpers.css';

const markupHelpers: Record<string, Helper> = {
  // The result bypasses the template's own escaping, so the name is escaped here to stay inside
  // its attribute.
  view: (name: string) => new SafeMarkup(`<div data-view="${escapeHtml(name)}"></div>`),

  // The name is spread in after the hash, so a `name` in the hash can't replace the argument.
  svg: (name: string, { hash }: CallOptions) =>
    injector.get('icon.registry').get(name, hash.namespace || undefined, { ...hash, name }),

  // Lets the browser parse the rendered options inside a detached element, then returns their
  // markup with the matching one marked.
  select(this: unknown, value: unknown, options: HelperOptions) {
    const select = document.createElement('select');
    select.innerHTML = options.fn(this);
    for (const option of select.options) {
      // Compared as text, so the number 1 matches `value="1"`. It sets the attribute because
      // `innerHTML` doesn't reflect the `selected` property.
      if (option.getAttribute('value') === String(value)) option.setAttribute('selected', 'selected');
    }
    return select.innerHTML;
  },

  highlightSearch: positional(highlightSearch),
  // Without `maxLength` in the hash, undefined is passed on and the function's default of 4
  // applies.
  truncMiddleWithEllipses: (text: string, { hash }: CallOptions) => truncateMiddle(text, hash.maxLength),

  // Returns a plain string of markup, so a template has to insert it unescaped, or the tags would
  // show as text.
  formatChatMessage(this: { metadata?: { urls?: unknown } } | undefined, text: string) {
    return formatChatMessage(text, this?.metadata?.urls);
  },
};

/**
 * Where a helper takes a count, flag, case index or values, the template gives them before the
 * key. The manager wants the key first, so the arguments change places here.
 */
const dictionaryHelpers: Record<string, Helper> = {
  l10n: (key: string) => localizationManager.get(key),
  l10nPlural: (count: number, key: string) => localizationManager.getPluralisation(key, count),
  l10nPluralBoolean: (flag: boolean, key: string) => localizationManager.getPluralisation(key, flag, true),
  l10nFormatting: (values: never, key: string) => localizationManager.getFormatting(key, values),
  l10nPluralAndFormatting: (count: number, key: string, values: never) =>
    localizationManager.getPluralisationAndFormatting(key, count, values),
  l10nCase: (caseIndex: number, key: string) => localizationManager.getCase(key, caseIndex),
  l10nCaseAndFormatting: (caseIndex: number, key: string, values: never) =>
    localizationManager.getCaseAndFormatting(key, caseIndex, values),
  plural: (count: number, { hash }: CallOptions) => localizationManager.plural(count, hash.one, hash.few, hash.many),
};

const SHARED_FORMATS = [
  'formatChatDate',
  'formatFullDate',
  'formatMediaDate',
  'formatMessageDate',
  'formatFileSize',
  'formatChatBlockDay',
  'formatCallBlockDay',
  'formatTypingUsers',
  'formatPhoneNumber',
  'abbreviationFileHelper',
] as const;

/**
 * The shared formatters are picked from `appHelpers` once, at load, so replacing one there later
 * doesn't reach the templates.
 */
const formatHelpers: Record<string, Helper> = {
  ...Object.fromEntries(SHARED_FORMATS.map((name) => [name, positional(appHelpers[name])])),
  dateFormat: (time: never, { hash }: CallOptions) => appHelpers.formatDate(time, hash.format || 'MMM Do, YYYY'),
  formatDate: (time: never) => appHelpers.formatDate(time),
  durationHelper: shortDuration,
};

/** Read at every call, so that the next render follows a change of the server. */
const addressHelpers: Record<string, Helper> = {
  endpoint: positional((kind?: string, name?: string) => {
    const { ROOM_AVATAR, USER_AVATAR } = injector.get('endpoint.config');
    // Only the two avatar kinds serve as a path of their own. Another kind, or none, leads to the
    // root of the endpoint.
    const path = kind === ROOM_AVATAR || kind === USER_AVATAR ? kind : '/';
    return `${injector.get('endpoint')}${path}${name ?? ''}`;
  }),
  HostBasePrefix: () => injector.get('config').HostBasePrefix,
  HostAPIHost: () => injector.get('config').APIHost,
  DesktopBasePrefix: () => injector.get('config').DesktopBasePrefix,
  DesktopAPIHost: () => injector.get('config').APIHost,
};

export const templateHelpers = {
  /** Once, before the first template renders. */
  attach(): void {
    // Where two tables share a name, the later one wins.
    const helpers = { ...markupHelpers, ...logicHelpers, ...dictionaryHelpers, ...formatHelpers, ...addressHelpers };
    Handlebars.registerHelper(helpers as Handlebars.HelperDeclareSpec);
  },
};
