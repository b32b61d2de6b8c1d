import { localizationManager } from '../i18n';
import type { DialogOptions } from './DialogOptions';
import type { Ending } from './Ending';
import { openDialog } from './openDialog';

interface Answer<Value> {
  title: string;
  /** What the question resolves to; `true` unless given. */
  value?: Value;
  isDanger?: boolean;
  /** Until the content says "ready". */
  isBtnDisabled?: boolean;
}

type Own = 'submits' | 'cancel' | 'isAlert' | 'duration' | 'isCloseAfterSubmit' | 'opened' | 'closed';

export interface Question<Value = true> extends Omit<DialogOptions, Own> {
  answers: Answer<Value>[];
  /** It closes by itself as soon as one of these has gone. */
  until?: Ending[];
}

/**
 * Asks the user, and resolves to the chosen answer: `false` when they decline, nothing when what the question is
 * about has gone, or a later question has taken its place. Enter stands for the first answer.
 */
export function ask<Value = true>({
  answers,
  until = [],
  ...look
}: Question<Value>): Promise<Value | false | undefined> {
  return new Promise((resolve) => {
    const submits = answers.map(({ value = true as Value, ...button }) => ({
      ...button,
      action: () => resolve(value),
    }));
    const cancelBtn = look.cancelBtn ?? localizationManager.get('cancel');
    const [cancel, closed] = [() => resolve(false), () => resolve(undefined)];
    openDialog({ ...look, submits, cancelBtn, cancel, closed }, until);
  });
}
