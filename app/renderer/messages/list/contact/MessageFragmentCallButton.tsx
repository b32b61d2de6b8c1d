/*
 * Draws a button that calls the given number and is disabled while the call manager reports a
 * call.
 */
import { useChannelEvent } from '../../../components/islands';
import { StartCallButton } from '../../../components/kit/basics';
import { callNumberAsWritten } from '../../../contacts';
import { getCallManager } from '../../../records/calls';
import { messageTexts } from '../messageTexts';

export function MessageFragmentCallButton({ className, number }: { className?: string; number: string }) {
  const { t } = messageTexts();
  // isCalling is read straight from the manager during render, so a change has to reach the button
  // through this subscription.
  useChannelEvent({ channel: 'call-radio', event: 'change' });
  return (
    <StartCallButton
      className={className}
      aria-label={t('call')}
      disabled={getCallManager().isCalling}
      onClick={() => callNumberAsWritten(number)}
    />
  );
}
