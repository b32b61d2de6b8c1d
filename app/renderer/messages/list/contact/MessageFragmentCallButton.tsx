import { useMvcCollection } from '../../../components/islands';
import { StartCallButton } from '../../../components/kit/basics';
import { callNumberAsWritten } from '../../../contacts';
import { injector } from '../../../core/injector';
import { useMessageTexts } from '../texts';

/** Only for where there is a call manager. */
export function MessageFragmentCallButton({ className, number }: { className?: string; number: string }) {
  const { t } = useMessageTexts();
  const calls = injector.get('call.manager');
  useMvcCollection({ collection: calls.conferenceCollection, event: 'update change:active' });
  return (
    <StartCallButton
      className={className}
      aria-label={t('call')}
      disabled={Boolean(calls.getActiveCallRoomId())}
      onClick={() => callNumberAsWritten(number)}
    />
  );
}
