import { holdKeysFor } from '../../components/focus';
import type { ContactDetailsOptions } from './ContactDetailsModalView';

export const openContactDetails = (options: ContactDetailsOptions) => holdKeysFor(loadContactDetails(options));

async function loadContactDetails(options: ContactDetailsOptions): Promise<void> {
  const { ContactDetailsModalView } = await import('./ContactDetailsModalView');
  // A second click may have come while the popup was loading.
  if (!document.querySelector('.popup--contact')) new ContactDetailsModalView(options).open();
}
