/*
 * Draws one entry of a menu or submenu and carries out its choice. The list that renders it passes
 * in the active state and the pointer, focus and key handlers, which sit on the row, while the
 * click is handled here on the button inside it.
 */
import clsx from 'clsx';
import type { ComponentProps, MouseEvent } from 'react';
import { FONT_TYPE, Typography } from '../basics';
import { CHEVRON_DIRECTION, Icon } from '../icons';
import { ContextMenuStore, closeMenu, type MenuEntry } from './ContextMenuStore';
import styles from './MenuItem.module.css';

export interface MenuItemProps
  extends MenuEntry,
    Pick<ComponentProps<'li'>, 'ref' | 'onMouseMove' | 'onFocus' | 'onKeyDown'> {
  isActive?: boolean;
  isSubmenu?: boolean;
}

export function MenuEntryRow({
  id,
  label,
  icon,
  onClick,
  submenu,
  isDisabled,
  isDanger,
  isActive,
  isSubmenu,
  ref,
  onMouseMove,
  onFocus,
  onKeyDown,
}: MenuItemProps) {
  const type = ContextMenuStore.use.type();
  // An empty submenu counts as none, so the entry gets neither a chevron nor the popup attributes.
  const hasSubmenu = !!submenu?.length;

  const choose = (event: MouseEvent) => {
    event.stopPropagation();
    // A click on a disabled entry ends here and the menu stays open. The button has aria-disabled,
    // not disabled, so it still receives clicks.
    if (isDisabled) return;
    try {
      onClick?.();
    } finally {
      // Closes the menu even when onClick throws; the error still goes on to the caller.
      closeMenu();
    }
  };

  return (
    <li
      role="none"
      data-id={`context-menu-${id}`}
      {...{ ref, onMouseMove, onFocus, onKeyDown }}
      className={clsx(
        styles.root,
        isDisabled && styles.disabled,
        isActive && styles.active,
        isSubmenu && styles.submenu,
        styles[type],
      )}
    >
      <button
        type="button"
        role="menuitem"
        tabIndex={-1}
        className={clsx('ui-menu-item', isDanger && 'ui-menu-item--danger', styles.link)}
        aria-disabled={isDisabled || undefined}
        aria-haspopup={hasSubmenu ? 'menu' : undefined}
        aria-expanded={hasSubmenu ? !!isActive : undefined}
        onClick={choose}
      >
        {icon?.(styles.icon)}
        <Typography component="span" typographyType={FONT_TYPE.BODY_12_BOLD} withoutWrap className={styles.text}>
          {label}
        </Typography>
        {hasSubmenu && <Icon.Chevron direction={CHEVRON_DIRECTION.RIGHT} className={styles.chevron} />}
      </button>
    </li>
  );
}
