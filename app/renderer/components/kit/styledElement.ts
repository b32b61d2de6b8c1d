// biome-ignore-all lint/correctness/noComponentHookFactories: called once per component, when its module loads
import clsx from 'clsx';
import { type ComponentProps, createElement, type JSX } from 'react';

/** A component that is one element with a class of its own, followed by the caller's. */
export function styledElement<Tag extends keyof JSX.IntrinsicElements>(tag: Tag, ownClass: string | undefined) {
  return function StyledElement(props: ComponentProps<Tag> & { className?: string }) {
    return createElement(tag, { ...props, className: clsx(ownClass, props.className) });
  };
}
