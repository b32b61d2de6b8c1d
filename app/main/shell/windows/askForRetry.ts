import type { Contents } from '../../../runtime/api';
import { container, TYPES } from '../container';

/** Runs in the page. */
function writeFailure(text: string, action: string, language: string): Promise<true> {
  document.querySelector('.load-failure')?.remove();
  const failure = document.createElement('div');
  Object.assign(failure, { className: 'load-failure', role: 'alert', lang: language });
  const sentence = document.createElement('p');
  sentence.textContent = text;
  const button = document.createElement('button');
  Object.assign(button, { type: 'button', className: 'ui-button ui-button--primary', textContent: action });
  failure.append(sentence, button);
  document.querySelector('.spinner')?.after(failure);
  button.focus();
  return new Promise((resolve) => {
    button.onclick = () => {
      failure.remove();
      resolve(true);
    };
  });
}

/** Runs in the page. */
function removeFailure(): void {
  document.querySelector('.load-failure')?.remove();
}

/**
 * One of our own pages lies beneath an outside one, and turns its spinner. Says there that the outside page cannot be
 * shown, and answers when the user wants to try again.
 */
export function askForRetry(page: Contents, text: string): Promise<true> {
  const { t, language } = container.get(TYPES.I18n).i18n;
  return page.call(writeFailure, text, t('try-again'), language);
}

export function withdrawRetry(page: Contents): void {
  page.call(removeFailure).catch(() => {});
}
