/*
 * Wraps a native table in a div and hangs the styled parts on the component. The placeholder table
 * is built from those same parts, so it has the structure of a real one.
 */
import clsx from 'clsx';
import type { ComponentProps } from 'react';
import { styledElement } from '../styledElement';
import { repeat } from './repeat';
import { Skeleton } from './Skeleton';
import './Table.css';

export function Table({ className, ...rest }: ComponentProps<'table'>) {
  return (
    <div className="ui-kit-table__wrapper">
      <table {...rest} className={clsx('ui-kit-table', className)} />
    </div>
  );
}

Table.Header = styledElement('thead', 'ui-kit-table__header');
Table.Body = styledElement('tbody', 'ui-kit-table__body');
Table.Footer = styledElement('tfoot', 'ui-kit-table__footer');
Table.Row = styledElement('tr', 'ui-kit-table__row');
Table.HeaderCell = styledElement('th', 'ui-kit-table__header-cell');
Table.BodyCell = styledElement('td', 'ui-kit-table__body-cell');
Table.FooterCell = styledElement('td', 'ui-kit-table__footer-cell');
// The function can be used above its declaration because declarations are hoisted. Its body reads
// `Table.Row` and the other parts only when it renders, after they have been assigned.
Table.Skeleton = TableSkeleton;

export function TableSkeleton({ rows, columns, className }: { rows: number; columns: number; className?: string }) {
  // One element can serve all the cells, as React elements are immutable. With 3 rows and 4
  // columns it appears 4 times in the header and 12 times in the body.
  const line = <Skeleton.Line />;
  return (
    <Table className={className} aria-busy="true">
      <Table.Header>
        <Table.Row>{repeat(columns, <Table.HeaderCell>{line}</Table.HeaderCell>)}</Table.Row>
      </Table.Header>
      <Table.Body>
        {repeat(rows, <Table.Row>{repeat(columns, <Table.BodyCell>{line}</Table.BodyCell>)}</Table.Row>)}
      </Table.Body>
    </Table>
  );
}
