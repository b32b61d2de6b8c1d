import { IpcAutoLoginEvent } from '../../../shared/channels/names';
import type { GalleryPage } from '../../../ui/GalleryPage';
import { installFakeHost } from '../../core/host/testing';
import { AutoLoginView } from './AutoLoginView';

function showScreen(): void {
  document.getElementById('page')?.replaceChildren(new AutoLoginView().render().el);
}

// The other sign-in screens need a server: their pictures are taken from the running program.
export default {
  scenes: {
    checking: showScreen,
    failed: () => {
      installFakeHost().answer(IpcAutoLoginEvent.getAllMethodErrors, () => [
        { type: 'by-config-file-with-server-and-organization' as const, error: 'The file is no JSON' },
      ]);
      showScreen();
    },
  },
} satisfies GalleryPage;
