import { takeFocus } from '../focus';

/** The two buttons of which one shows at a time, and the fields that they switch. */
interface PasswordEye {
  $show: JQuery;
  $hide: JQuery;
  $fields: JQuery;
}

/**
 * Answers a press on either button, by "mousedown" and by "click". With the press's default suppressed the caret
 * stays in the field; a click counts only when it came from a key, and the focus then goes on to the other button.
 */
export function pressPasswordEye(event: JQuery.TriggeredEvent, { $show, $hide, $fields }: PasswordEye): void {
  const isByKey = event.type === 'click';
  if (isByKey && Number(event.detail) > 0) return;
  event.preventDefault();
  event.stopPropagation();
  const isVisible = $show.is(event.currentTarget);
  $show.prop('hidden', isVisible);
  $hide.prop('hidden', !isVisible);
  $fields.attr('type', isVisible ? 'text' : 'password');
  if (isByKey) takeFocus((isVisible ? $hide : $show)[0]);
}
