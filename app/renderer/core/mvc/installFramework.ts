import Backbone from 'backbone';
import $ from 'jquery';
import { type Injector, injector } from '../injector';
import type { WebLogger } from '../logging';
import { validationMixin } from './validation';

interface IocMixin {
  injector: Injector;
  log: WebLogger;
}

declare module '../injector' {
  interface PageServices {
    'ioc.mixin': IocMixin;
  }
}

declare module 'backbone' {
  interface ModelBase extends IocMixin {}
  interface View<TModel, TElement> extends IocMixin {}
}

/** Gives every model, collection and view its `injector` and its `log`, and every model the check of its rules. */
export function installFramework(): void {
  Backbone.$ = $;
  Object.assign(Backbone.Model.prototype, validationMixin);
  for (const base of [Backbone.Model, Backbone.Collection, Backbone.View]) {
    Object.assign(base.prototype, injector.get('ioc.mixin'));
  }
}
