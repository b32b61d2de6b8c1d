import './access.css';

/** Fills the line of a link or number. One that is still to be created has only a promise, and nothing to copy. */
export function showAccessValue($line: JQuery, value: string | number | undefined, promise: string): void {
  $line
    .find('.js-access-value')
    .text(value ?? promise)
    .toggleClass('group-settings__description', value === undefined);
  $line.find('.js-copy-invitation, .js-copy-value').prop('hidden', value === undefined);
}
