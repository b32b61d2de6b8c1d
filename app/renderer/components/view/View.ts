/*
 * Provides a class decorator that puts a subclass with child registries, listener binding and
 * cleanup on top of a view class. On construction the registries come first, then the declared
 * listeners, then the view's own initialize, and last the class attribute. Removal runs the other
 * way: children go before the view's own listeners and element.
 */
import type Backbone from 'backbone';
import { COLLECTION_LISTENERS, type ListenerRecord, MODEL_LISTENERS } from '../../core/mvc';
import { addChild, type ChildView, type ChildViews, findChild, removeChildren, renderChild } from './childViews';

/** What the method decorators leave on a class. */
interface Declarations {
  [COLLECTION_LISTENERS]?: ListenerRecord[];
  [MODEL_LISTENERS]?: ListenerRecord[];
  '___event-listeners___'?: (ListenerRecord & { target: EventTarget })[];
}

type DeclaredView = Backbone.View & Declarations & { remove(options?: unknown): unknown };

/** Members shared by all instances: they exist before `initialize` runs, which class fields do not. */
interface ViewDefaults {
  tagName?: string;
  className?: string | (() => string);
  [member: string]: unknown;
}

/** A decorated class may extend another one. */
const boundViews = new WeakSet<object>();
/** Only of views that have any. Measured: one for each row took a tenth of the time to leave a long chat. */
const globalListeners = new WeakMap<object, AbortController>();

function bindDeclaredListeners(view: DeclaredView): void {
  // Where a decorated class extends another, initialize of both layers gets here; the outermost
  // binds and the inner one finds the view already marked.
  if (boundViews.has(view)) return;
  boundViews.add(view);
  // Looked up on the instance, so an override in a subclass is the one that gets bound.
  const method = (name: string): (() => void) => Reflect.get(view, name);

  for (const { name, eventName } of view[COLLECTION_LISTENERS] ?? []) {
    view.listenTo(view.collection, eventName, method(name));
  }
  for (const { name, eventName } of view[MODEL_LISTENERS] ?? []) {
    view.listenTo(view.model, eventName, method(name));
  }
  const declared = view['___event-listeners___'] ?? [];
  if (declared.length === 0) return;
  const controller = new AbortController();
  globalListeners.set(view, controller);
  for (const { name, eventName, target } of declared) {
    // listenTo calls back with the view as this, but a DOM target does not, hence the bind. The
    // shared signal lets one abort take off all of these listeners.
    target.addEventListener(eventName, method(name).bind(view), { signal: controller.signal });
  }
}

function withPlumbing(Target: new (options?: Backbone.ViewOptions) => DeclaredView) {
  return class extends Target {
    declare subviews: ChildViews;
    declare componentSubviews: Map<string, string>;

    preinitialize(options?: Backbone.ViewOptions): void {
      super.preinitialize(options);
      // The framework calls preinitialize before initialize, so children can be registered from
      // there on.
      this.subviews = new Map();
      this.componentSubviews = new Map();
    }

    initialize(options?: Backbone.ViewOptions): void {
      // Bound before the view's own initialize, so that changes made to the model in there are
      // already heard.
      bindDeclaredListeners(this);
      super.initialize(options);
      const className = this.className as ViewDefaults['className'];
      // The element was made before initialize ran, so a className function is asked again now
      // that the fields are set. This replaces the whole attribute, including classes added during
      // initialize.
      if (className) this.$el.attr('class', typeof className === 'function' ? className.call(this) : className);
    }

    registerSubview(name: string, view: ChildView): void {
      addChild(this, name, view);
    }

    getSubview(name: string): ChildView | undefined {
      return findChild(this, name);
    }

    renderSubview(name: string, ...args: unknown[]): void {
      renderChild(this, name, args);
    }

    removeSubviews(options?: unknown): void {
      removeChildren(this, options);
    }

    stopListening(...args: unknown[]): this {
      // Views without global listeners have no controller. An aborted view is not bound again, as
      // it stays in boundViews.
      globalListeners.get(this)?.abort();
      return super.stopListening(...(args as []));
    }

    close(): this {
      this.removeSubviews();
      this.$el.empty().off();
      return this.stopListening();
    }

    remove(options?: unknown): this {
      this.removeSubviews(options);
      this.undelegateEvents();
      this.stopListening();
      super.remove(options);
      return this;
    }
  };
}

/** Gives a view class its defaults, a registry of named children and the listeners that its methods declare. */
export function View(defaults: ViewDefaults = {}) {
  return <Class extends abstract new (...args: never[]) => object>(Target: Class): Class => {
    const Decorated = withPlumbing(Target as never);
    for (const [name, value] of Object.entries(defaults)) {
      // Names that the plumbing defines itself, such as remove, keep its version. Other defaults
      // land in front of the decorated class's prototype and so win over a member of the same name
      // there.
      if (Object.hasOwn(Decorated.prototype, name)) continue;
      Object.defineProperty(Decorated.prototype, name, { value, writable: true, configurable: true });
    }
    // Errors about a missing subview print the constructor's name, which would otherwise be empty
    // for this anonymous class.
    Object.defineProperty(Decorated, 'name', { value: Target.name });
    return Decorated as unknown as Class;
  };
}
