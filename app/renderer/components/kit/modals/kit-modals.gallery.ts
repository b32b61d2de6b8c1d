import type { GalleryPage } from '../../../../ui/GalleryPage';
import { MODAL_TYPE, ModalsStore } from '.';

const { openModal } = ModalsStore.getState();

export default {
  scenes: {
    alert: () => void openModal(MODAL_TYPE.ALERT),
    confirmation: () =>
      void openModal(MODAL_TYPE.CONFIRMATION, {
        title: 'This call is being recorded',
        description:
          'By staying in the call you agree to the recording. Everyone in the group will be able to watch it later.',
        confirmText: 'Stay',
        closeText: 'Leave',
        danger: 'close',
      }),
    'date-range': () => {
      const period = {
        initialStartDate: new Date(2024, 2, 6),
        initialEndDate: new Date(2024, 2, 19),
        maxDate: new Date(2024, 2, 27),
      };
      // Cancelling rejects.
      openModal(MODAL_TYPE.CALENDAR_DATE_RANGE, period).catch(() => {});
    },
  },
} satisfies GalleryPage;
