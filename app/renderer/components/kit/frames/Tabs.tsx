// biome-ignore-all lint/a11y/noNoninteractiveElementToInteractiveRole: a list and its items carry the tab roles
import clsx from 'clsx';
import type { ComponentProps, CSSProperties, KeyboardEvent, ReactNode } from 'react';
import { moveFocusByKey } from '../../focus';
import { pressByKey } from '../keys';
import { useTabs } from './useTabs';
import './Tabs.css';

interface TabsProps<Key> extends Omit<ComponentProps<'ul'>, 'onChange' | 'ref'> {
  items: readonly { key: Key; label: ReactNode }[];
  activeKey?: Key;
  onChange?: (key: Key) => void;
  size?: 'small' | 'medium' | 'large';
  /** How many tabs show at once; a fraction lets the next one peep in. */
  tabsCount?: number;
}

const moveBetweenTabs = (event: KeyboardEvent<HTMLElement>) =>
  moveFocusByKey(event, [...event.currentTarget.querySelectorAll<HTMLElement>('[role="tab"]')], 'horizontal');

export function Tabs<Key extends string | number>({
  items,
  activeKey,
  onChange,
  size = 'medium',
  tabsCount,
  className,
  style,
  ...rest
}: TabsProps<Key>) {
  const tabs = useTabs({ onChange });
  const tabStop = items.some(({ key }) => key === activeKey) ? activeKey : items[0]?.key;
  return (
    <ul
      role="tablist"
      {...rest}
      ref={tabs.listRef}
      className={clsx('ui-kit-tabs__list', className, tabsCount && 'ui-kit-tabs__list--scrollable')}
      style={{ '--visible-count': tabsCount, ...style } as CSSProperties}
      onMouseDown={tabs.handleMouseDown}
      onMouseMove={tabs.handleMouseMove}
      onMouseUp={tabs.handleMouseUp}
      onMouseLeave={tabs.handleMouseLeave}
      onWheel={tabs.handleWheel}
      onKeyDown={moveBetweenTabs}
    >
      {items.map(({ key, label }) => (
        <li
          role="tab"
          key={key}
          data-key={key}
          aria-selected={key === activeKey}
          tabIndex={key === tabStop ? 0 : -1}
          className={clsx(
            'ui-kit-tabs__item',
            `ui-kit-tabs__item--${size}`,
            key === activeKey && 'ui-kit-tabs__item--active',
          )}
          onClick={tabs.handleClick(key)}
          onKeyDown={pressByKey}
        >
          {label}
        </li>
      ))}
    </ul>
  );
}
