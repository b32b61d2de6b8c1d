import type Backbone from 'backbone';
import { ask, untilEvent } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';
import { controlText } from '../view';

/** Asks before a form goes with what the user has entered. */
export async function mayLoseInput(form: Backbone.Events): Promise<boolean> {
  const answer = await ask({
    title: controlText('leaveForm'),
    message: controlText('leaveFormLoss'),
    answers: [{ title: localizationManager.get('close'), isDanger: true }],
    until: [untilEvent(form, 'remove')],
  });
  return answer === true;
}
