import { type CallDevice, EffectFailure } from '../../call-engine';
import { BUTTON_SIZES, BUTTON_TYPES, Button } from '../../components/kit/basics';
import { addToast, removeToast, TOAST_TYPES } from '../../components/kit/toasts';
import { localizationManager } from '../../core/i18n';
import styles from './deviceNotices.module.css';
import { deviceTexts } from './deviceTexts';

export type OwnDevice = Exclude<CallDevice, 'speaker'>;

const SHOWN_MS = 10_000;

interface Outlook {
  /** It is used as soon as it is plugged in. */
  isAwaited: boolean;
  forgoEffect(): void;
}

/** Tells why a device has gone off again. A toast, because it comes while the user talks, writes or is about to hang up. */
export class DeviceNotices {
  private readonly toasts = new Map<OwnDevice, string>();

  show(device: OwnDevice, error: unknown, { isAwaited, forgoEffect }: Outlook): void {
    this.remove(device);
    const isEffect = error instanceof EffectFailure;
    const children = isEffect ? (
      <LostBackground onForgo={forgoEffect} />
    ) : (
      explain(device, (error as Error | undefined)?.name)
    );
    // An offer stays until it is taken, declined, or there is a new attempt, and the reason for a wait as long as that.
    const timing = isEffect || isAwaited ? { isAutoCloseable: false } : { duration: SHOWN_MS };
    this.toasts.set(device, addToast({ children, type: TOAST_TYPES.WARNING, ...timing }));
  }

  remove(device: OwnDevice): void {
    const toast = this.toasts.get(device);
    if (toast) removeToast(toast);
    this.toasts.delete(device);
  }

  end(): void {
    for (const device of this.toasts.keys()) this.remove(device);
  }
}

function explain(device: OwnDevice, reason?: string): string {
  const { t } = deviceTexts();
  if (reason === 'NotFoundError') return t(`${device}-missing`);
  if (reason === 'NotAllowedError') return localizationManager.get(`access-tooltip-${device}`);
  if (reason !== 'NotReadableError') return t(`${device}-failed`);
  return device === 'camera' ? localizationManager.get('media-device-access-error') : t('microphone-busy');
}

function LostBackground({ onForgo }: { onForgo: () => void }) {
  const { t } = deviceTexts();
  return (
    <div className={styles.offer}>
      {t('background-failed')}
      <Button size={BUTTON_SIZES.SMALL} btnType={BUTTON_TYPES.SECONDARY} onClick={onForgo}>
        {t('without-background')}
      </Button>
    </div>
  );
}
