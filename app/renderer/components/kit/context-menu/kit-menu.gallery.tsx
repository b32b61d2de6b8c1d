/*
 * Supplies gallery scenes of the menu: an ordinary message menu with a row of reactions, and one
 * that is too long and too wide for its corner. Each scene opens the real menu through the store.
 */
import { flushSync } from 'react-dom';
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { ButtonGroup, IconButton } from '../basics';
import { Icon } from '../icons';
import { LONG_TEXT, samplePeople } from '../samples';
import { type MenuEntry, type MenuSubview, openMenu } from '.';

/**
 * The icon name doubles as the entry's id, so an icon can appear once per list unless `more`
 * brings another id.
 */
const entry = (name: keyof typeof Icon, label: string, more?: Partial<MenuEntry>): MenuEntry => {
  const Picture = Icon[name];
  return { id: name, label, icon: (className) => <Picture className={className} />, ...more };
};

const people = (count: number) => samplePeople(count).map(({ id, name }) => ({ id, label: name }));

const items = [
  entry('Reply', 'Reply'),
  entry('Forward', 'Forward to', { submenu: people(4) }),
  entry('Pin', 'Pin'),
  entry('Copy', 'Copy'),
  entry('Edit', 'Edit', { isDisabled: true }),
  entry('Success', 'Select'),
  entry('Dumpster', 'Delete', { isDanger: true }),
];

const reactions: MenuSubview = (onExpand, onChoose) => (
  <ButtonGroup className="ui-menu">
    <IconButton aria-label="Like" onClick={onChoose}>
      <Icon.Heart />
    </IconButton>
    <IconButton aria-label="Smile" onClick={onChoose}>
      <Icon.Sticker />
    </IconButton>
    <IconButton aria-label="More" onClick={onExpand}>
      <Icon.SeeMore />
    </IconButton>
  </ButtonGroup>
);

export default {
  scenes: {
    message: () => {
      // Renders the menu before the next line looks for the entry with a submenu; otherwise there
      // might be nothing to focus yet.
      flushSync(() => openMenu({ x: 160, y: 140, items, subview: reactions }));
      document.querySelector<HTMLElement>('[aria-haspopup="menu"]')?.focus();
    },
    // With 40 pixels left on both sides, the list has to open to the left and upwards.
    long: () =>
      openMenu({ x: innerWidth - 40, y: innerHeight - 40, items: [{ id: 'long', label: LONG_TEXT }, ...people(60)] }),
  },
} satisfies GalleryPage;
