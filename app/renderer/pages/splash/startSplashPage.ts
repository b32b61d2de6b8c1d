import { IpcConfigEvent } from '../../../shared/channels/names';
import { bridgeMember, translate } from '../common/bridge';
import { find } from '../common/dom';
import { showLogo } from '../common/showLogo';

async function fill(selector: string, channel: (typeof IpcConfigEvent)[keyof typeof IpcConfigEvent]): Promise<void> {
  try {
    find(selector).textContent = await bridgeMember('ipc').invoke(channel);
  } catch (error) {
    console.error(error);
  }
}

export function startSplashPage(): void {
  showLogo();
  void fill('.product__description', IpcConfigEvent.getApplicationDescriptionData);
  void fill('.product__version', IpcConfigEvent.getApplicationVersionData);
  find('.product__name').textContent = translate('app-full-name');
}
