/*
 * Builds a list from styled elements and hangs its parts on it; the caller puts a `Content`, which
 * has no `li` of its own, inside each `Item`.
 */
import type { ReactNode } from 'react';
import { styledElement } from '../styledElement';
import './lists.css';

function Content({ title, children }: { title?: ReactNode; children?: ReactNode }) {
  return (
    <div className="description-list__item-content">
      <span className="description-list__item-title">{title}</span>
      {children}
    </div>
  );
}

export const DescriptionList = Object.assign(styledElement('ul', 'description-list'), {
  Item: styledElement('li', 'description-list__item'),
  Content,
});
