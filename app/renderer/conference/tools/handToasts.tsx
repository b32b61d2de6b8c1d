/*
 * Shows the toasts for a raised hand, with the person's name in bold, and for a lowered one.
 */
import { addToast } from '../../components/kit/toasts';
import { localizationManager } from '../../core/i18n';

export function announceRaisedHand(userName: string): void {
  const children = (
    <>
      <b>{userName}</b> {localizationManager.get('hand-raised')}
    </>
  );
  addToast({ children });
}

export function announceLoweredHand(): void {
  addToast({ children: localizationManager.get('hand-is-down') });
}
