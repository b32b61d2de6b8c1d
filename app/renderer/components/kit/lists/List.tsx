/*
 * Picks what to show from the items and two flags: a loader, the caller's `empty` node, or the
 * rows with an optional anchor and loader for the next page. It fetches nothing itself.
 * `ListItemContent` is a ready layout for a row, also reachable as `List.Content`.
 */
import clsx from 'clsx';
import type { ComponentProps, ReactNode, Ref } from 'react';
import { Icon } from '../icons';
import { kitTexts } from '../kitTexts';
import './lists.css';

interface ListProps<Item> extends ComponentProps<'ul'> {
  items: readonly Item[];
  renderItem: (item: Item) => ReactNode;
  /**
   * Names the field whose value keys the rows. Without it the position is the key, so a row
   * inserted at the top would take over the state of the one that stood there.
   */
  itemKey?: keyof Item;
  empty?: ReactNode;
  /**
   * `empty` shows only once this is set, so a list whose first page hasn't arrived isn't presented
   * as empty.
   */
  isEndOfList?: boolean;
  isLoading?: boolean;
  /** Receives the anchor below the rows; the caller fetches the next page when it comes into view. */
  fetchItemRef?: Ref<HTMLDivElement>;
}

function Loader({ className }: { className: string }) {
  return (
    <div className={className} role="status" aria-label={kitTexts().t('loading')}>
      <Icon.Loader />
    </div>
  );
}

export function List<Item>({
  items,
  renderItem,
  itemKey,
  empty,
  isEndOfList,
  isLoading,
  fetchItemRef,
  className,
  ...rest
}: ListProps<Item>) {
  // Checked before `empty`, so a list without items that is loading shows the loader even when
  // `isEndOfList` is set. Neither early return renders the anchor.
  if (items.length === 0 && isLoading) return <Loader className="ui-kit-list__initial-loader" />;
  if (items.length === 0 && empty && isEndOfList) return empty;
  return (
    <>
      <ul {...rest} className={clsx('ui-kit-list', className)}>
        {items.map((item, position) => (
          <li key={itemKey === undefined ? position : String(item[itemKey])} className="ui-kit-list__item">
            {renderItem(item)}
          </li>
        ))}
      </ul>
      {fetchItemRef && <div ref={fetchItemRef} className="ui-kit-list__fetch-anchor" />}
      {fetchItemRef && isLoading && <Loader className="ui-kit-list__next-page-loader" />}
    </>
  );
}

export function ListItemContent({
  img,
  title,
  description,
}: {
  /**
   * A string is taken as the address of an image; any other node is rendered as it is.
   */
  img?: ReactNode;
  title?: ReactNode;
  description?: ReactNode;
}) {
  return (
    <div className="ui-kit-list-content">
      <div className="ui-kit-list-content__img-wrapper">
        {img && typeof img === 'string' ? <img src={img} alt="" /> : img}
      </div>
      <div className="ui-kit-list-content__info-wrapper">
        <span className="ui-kit-list-content__title">{title}</span>
        <div className="ui-kit-list-content__description">{description}</div>
      </div>
    </div>
  );
}

List.Content = ListItemContent;
