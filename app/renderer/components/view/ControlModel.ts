import Backbone from 'backbone';

/** The state of a control. It lives in the page only, so destroying it asks no server. */
export class ControlModel<Attributes extends object = object> extends Backbone.Model {
  constructor(attributes?: Attributes) {
    super(attributes);
  }

  destroy(): false {
    this.trigger('destroy', this);
    return false;
  }
}
