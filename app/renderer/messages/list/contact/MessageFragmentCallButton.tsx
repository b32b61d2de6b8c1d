import { useChannelEvent } from '../../../components/islands';
import { StartCallButton } from '../../../components/kit/basics';
import { callNumberAsWritten } from '../../../contacts';
import { injector } from '../../../core/injector';
import { useMessageTexts } from '../texts';

/** Only for where there is a call manager. */
export function MessageFragmentCallButton({ className, number }: { className?: string; number: string }) {
  const { t } = useMessageTexts();
  const calls = injector.get('call.manager');
  useChannelEvent({ channel: 'call-radio', event: 'change' });
  return (
    <StartCallButton
      className={className}
      aria-label={t('call')}
      disabled={calls.isCalling}
      onClick={() => callNumberAsWritten(number)}
    />
  );
}
