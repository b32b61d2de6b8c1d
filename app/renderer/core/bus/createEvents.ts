import Backbone from 'backbone';

/** A fresh event object, which views can `listenTo`. */
export function createEvents(): Backbone.Events {
  return Object.assign({}, Backbone.Events);
}
