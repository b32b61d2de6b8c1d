import Backbone from 'backbone';
import { addComponentSubview, type ComponentSubview, removeComponentSubview } from '../islands';
import { addChild, type ChildView, type ChildViews, findChild, removeChildren, renderChild } from './childViews';

type ViewOptions<TModel extends Backbone.Model | undefined, Own = unknown> = Backbone.ViewOptions<TModel> & Own;

/**
 * A view whose child views and component islands live no longer than it does.
 *
 * `initialize` runs inside the framework's constructor, before any field initialiser of a subclass.
 * So `declare` fields and assign them in `initialize`; defaults go into the options of `@View`.
 */
export class BaseView<
  TModel extends Backbone.Model | undefined = Backbone.Model,
  Options = unknown,
> extends Backbone.View<TModel> {
  declare options: ViewOptions<TModel, Options>;
  declare subviews: ChildViews;
  declare componentSubviews: Map<string, string>;

  constructor(options?: ViewOptions<TModel, Options>) {
    super(options ?? {});
  }

  preinitialize(options?: Backbone.ViewOptions<TModel>): void {
    this.options = { ...options } as ViewOptions<TModel, Options>;
    this.subviews = new Map();
    this.componentSubviews = new Map();
  }

  removeSubviews(options?: unknown): void {
    removeChildren(this, options);
  }

  /** A view that had the name before is forgotten, not removed. */
  setSubview(name: string, view: ChildView): void {
    addChild(this, name, view);
  }

  registerSubview(name: string, view: ChildView): void {
    addChild(this, name, view);
  }

  getSubview<Child extends ChildView = BaseView>(name: string): Child | undefined {
    return findChild(this, name) as Child | undefined;
  }

  /** Renders the child and puts it where the template's `view` helper left its placeholder. */
  renderSubview(name: string, ...args: unknown[]): void {
    renderChild(this, name, args);
  }

  removeSubview(name: string): void {
    if (!(this.subviews instanceof Map)) return;
    const view = this.subviews.get(name);
    this.subviews.delete(name);
    view?.remove?.();
  }

  addComponentSubview<Props extends object>(name: string, subview: ComponentSubview<Props>): void {
    this.removeComponentSubview(name);
    this.componentSubviews.set(name, addComponentSubview(subview));
  }

  removeComponentSubview(name: string): void {
    const key = this.componentSubviews.get(name);
    if (key) removeComponentSubview(key);
    this.componentSubviews.delete(name);
  }

  remove(options?: unknown): this {
    this.stopListening();
    this.removeSubviews(options);
    this.undelegateEvents();
    this.trigger('remove', this, options);
    this.off();
    return super.remove();
  }

  /** Like `remove`, but the element stays where it is, empty, and nobody is told. */
  close(): this {
    this.removeSubviews();
    this.$el.empty().off();
    this.stopListening();
    this.off();
    return this;
  }
}
