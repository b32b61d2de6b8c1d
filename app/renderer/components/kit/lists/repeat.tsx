import { Fragment, type ReactNode } from 'react';

export const repeat = (count: number, piece: ReactNode) =>
  [...Array(count).keys()].map((copy) => <Fragment key={copy}>{piece}</Fragment>);
