import type { ContactDetailsOptions } from './ContactDetailsModalView';

export async function openContactDetails(options: ContactDetailsOptions): Promise<void> {
  const { ContactDetailsModalView } = await import('./ContactDetailsModalView');
  // A second click may have come while the popup was loading.
  if (!document.querySelector('.popup--contact')) new ContactDetailsModalView(options).open();
}
