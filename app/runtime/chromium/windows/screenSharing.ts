import type { Off } from '../../api';
import type { ChromiumSession } from '../network/ChromiumSession';
import type { ChromiumContents } from '../pages/ChromiumContents';
import type { WindowSystem } from './WindowSystem';

/** A page's request for a display gets the source that the host has granted to that very page, or nothing. */
export function answerScreenRequests(contents: ChromiumContents, session: ChromiumSession, system: WindowSystem): void {
  let withdraw: Off | undefined;
  const endOffer = () => {
    withdraw?.();
    withdraw = undefined;
  };
  contents.agent.on('shareScreenAnswered', endOffer);
  contents.once('destroyed', endOffer);
  contents.agent.on('shareScreen', async () => {
    endOffer();
    const granted = session.screenGrant?.to === contents ? session.screenGrant : undefined;
    withdraw = granted && (await system.offerForCapture(granted.source).catch(() => undefined));
    if (!granted || !withdraw) return contents.agent.order({ grant: null });
    const monitorTypeSurfaces = granted.source.id.startsWith('window:') ? 'exclude' : 'include';
    await contents.agent.order({ grant: { audio: granted.withSound, monitorTypeSurfaces } }, true);
  });
}
