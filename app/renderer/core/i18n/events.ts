/*
 * Adds the localization requests to the bus's own types through declaration merging, so callers
 * get checked arguments and a string result.
 */
import type { APP_EVENTS } from '../bus';
import type { PlaceholderValues } from './placeholders';

declare module '../bus' {
  interface LocalizationChannel {
    [APP_EVENTS.LOCALIZATION_GET_TEXT]: (key: string) => string;
    [APP_EVENTS.LOCALIZATION_GET_FORMATING]: (request: { text: string; formatting: PlaceholderValues }) => string;
    [APP_EVENTS.LOCALIZATION_GET_PLURAL]: (request: { text: string; count: number }) => string;
  }
}
