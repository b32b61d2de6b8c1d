import { useChannelEvent } from '../../../components/islands';
import { StartCallButton } from '../../../components/kit/basics';
import { callNumberAsWritten } from '../../../contacts';
import { getCallManager } from '../../../records/calls';
import { useMessageTexts } from '../texts';

export function MessageFragmentCallButton({ className, number }: { className?: string; number: string }) {
  const { t } = useMessageTexts();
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
