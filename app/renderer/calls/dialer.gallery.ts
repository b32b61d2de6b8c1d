import type { GalleryPage } from '../../ui/GalleryPage';
import { appStateManager } from '../core/app-state';
import { recordCalls } from '../testing/recordCalls';
import { PhoneDialerView } from '.';

const calls = recordCalls({ onClose() {} });

function dialer(number?: string): void {
  appStateManager.setTelephony({ name: 'telephony', available: 1, enabled: 1 });
  const place = document.createElement('div');
  place.className = 'header-dialer dialer-inside';
  place.style.cssText = 'position: absolute; top: 40px; left: 50%';
  document.getElementById('page')?.append(place);
  new PhoneDialerView({ el: place }).render();
  if (number === undefined) return;
  place.querySelector('button')?.click();
  const field = place.querySelector('input');
  if (field) field.value = number;
  field?.dispatchEvent(new Event('input', { bubbles: true }));
}

export default {
  scenes: {
    empty: () => dialer(''),
    number: () => dialer('79123456789'),
    'during a call'() {
      calls.ring('3-plan');
      dialer();
    },
  },
} satisfies GalleryPage;
