import type Backbone from 'backbone';
import $ from 'jquery';
import { removeComponentSubview } from '../islands';

export interface ChildView {
  el?: Element;
  render?(...args: never[]): unknown;
  delegateEvents?(): unknown;
  remove?(options?: unknown): unknown;
}

/** A view that any holder can put somewhere, draw and take away again. */
export interface ShownView {
  el: Element;
  render(): unknown;
  remove(): unknown;
}

/** A map for views that look children up by name, a list for those that only collect them for removal. */
export type ChildViews = Map<string, ChildView> | ChildView[];

interface ParentView extends Pick<Backbone.View, '$'> {
  subviews: ChildViews;
  /** From the view's own name for an island to its key in `SubviewStore`. */
  componentSubviews: Map<string, string>;
}

export function addChild({ subviews }: ParentView, name: string, child: ChildView): void {
  if (subviews instanceof Map) subviews.set(name, child);
  else subviews.push(child);
}

export function findChild({ subviews }: ParentView, name: string): ChildView | undefined {
  return subviews instanceof Map ? subviews.get(name) : undefined;
}

export function renderChild(parent: ParentView, name: string, args: unknown[]): void {
  const child = findChild(parent, name);
  if (!child) throw new Error(`View ${parent.constructor.name} doesn't have subview: ${name}`);

  const placeholder = parent.$(`[data-view="${CSS.escape(name)}"]`)[0];
  // A parent that rendered again has emptied itself, which strips a child of its DOM handlers.
  if (placeholder && child.el && !$.hasData(child.el)) child.delegateEvents?.();
  child.render?.(...(args as never[]));
  if (child.el) placeholder?.replaceWith(child.el);
}

export function removeChildren({ subviews, componentSubviews }: ParentView, options?: unknown): void {
  // A copy, because a child's "remove" listener may change the registry.
  for (const child of [...subviews.values()]) child?.remove?.(options);
  if (subviews instanceof Map) subviews.clear();
  else subviews.length = 0;

  for (const key of componentSubviews.values()) removeComponentSubview(key);
  componentSubviews.clear();
}
