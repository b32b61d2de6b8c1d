import { Fragment, type ReactNode } from 'react';
import { SubviewStore } from './SubviewStore';

/** Innermost in the provider stack, so that every island runs inside the page's providers. */
export function Subviews({ children }: { children?: ReactNode }) {
  const subviews = SubviewStore.use.subviews();
  return (
    <>
      {children}
      {Array.from(subviews, ([key, portal]) => (
        <Fragment key={key}>{portal}</Fragment>
      ))}
    </>
  );
}
