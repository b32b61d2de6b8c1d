import { StartCallButton } from '../../../components/kit/basics';
import { callNumberAsWritten } from '../../../contacts';
import { useMessageTexts } from '../texts';

export function MessageFragmentCallButton({ className, number }: { className?: string; number: string }) {
  const { t } = useMessageTexts();
  return <StartCallButton className={className} aria-label={t('call')} onClick={() => callNumberAsWritten(number)} />;
}
