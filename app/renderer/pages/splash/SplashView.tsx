import { IpcConfigEvent } from '../../../shared/channels/names';
import { ApplicationIcon } from '../ApplicationIcon';
import { mainProcessTranslationService, useIpcInvoke } from '../kit';
import '../common/product.css';

export function SplashView() {
  const name = mainProcessTranslationService.getTranslation('app-full-name');
  const description = useIpcInvoke(IpcConfigEvent.getApplicationDescriptionData);
  const version = useIpcInvoke(IpcConfigEvent.getApplicationVersionData);
  return (
    <>
      <ApplicationIcon width={128} height={128} />
      <h1 className="product__name">{name}</h1>
      <p className="product__description">{description.data}</p>
      <p className="product__version">{version.data}</p>
    </>
  );
}
