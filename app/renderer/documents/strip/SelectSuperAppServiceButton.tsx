/*
 * Draws the button that brings one service to the front. It reads from the shared store whether
 * its service is the active one, and a click writes its name there, which updates the other
 * buttons as well. The picture comes from the settings if it can be resolved and loaded, and
 * otherwise from a built-in set.
 */
import { useStore } from '../../../shared/stores';
import { IconButton } from '../../components/kit/basics';
import { Icon } from '../../components/kit/icons';
import { useLostPicture } from '../../components/kit/resources';
import styles from './SuperAppTab.module.css';
import { superAppStore } from './superAppStore';

/**
 * Keyed by the module's name exactly as the settings spell it. A name not listed here gets the
 * neutral icon.
 */
const SERVICE_ICONS = new Map([
  ['Cordo', Icon.CordoService],
  ['Ombra', Icon.OmbraService],
  ['Pintel', Icon.PintelService],
  ['Mail', Icon.MailService],
  ['Calendar', Icon.CalendarService],
  ['Tasks', Icon.TasksService],
  ['People', Icon.PeopleService],
  ['Pages', Icon.PagesService],
  ['Forms', Icon.FormsService],
]);

interface Props {
  /**
   * Identifies the service in the store, picks the built-in icon, and is also the button's id,
   * label and tooltip.
   */
  name: string;
  url: string;
  /** Absolute, or relative to `url`. */
  iconSource?: string | null;
}

export function SelectSuperAppServiceButton({ name, url, iconSource }: Props) {
  // Selects a boolean and not the whole active service, so the value changes only for the button
  // that gains the front and the one that loses it.
  const isActive = useStore(superAppStore, ({ activeService }) => activeService.name === name);
  const [isImageLost, loseImage] = useLostPicture();
  // `URL.parse` returns null where the constructor would throw, so a bad address in the settings
  // costs the picture and not the strip. 'icon.svg' against the base 'no address' gives null, and
  // the built-in icon is drawn. A picture that resolves but fails to load ends the same way,
  // through `loseImage`.
  const image = iconSource && !isImageLost && URL.parse(iconSource, url)?.href;
  const OwnIcon = SERVICE_ICONS.get(name) ?? Icon.NoopService;
  // `aria-current` is left out altogether for an inactive button, instead of being set to "false".
  return (
    <IconButton
      id={name}
      className={styles.button}
      aria-label={name}
      aria-current={isActive || undefined}
      // The system's tooltip: one of the page's own would lie under the service's view.
      title={name}
      onClick={() => superAppStore.getState().setActiveService({ name, url: '' })}
    >
      {image ? <img src={image} alt={name} draggable={false} onError={loseImage} /> : <OwnIcon />}
    </IconButton>
  );
}
