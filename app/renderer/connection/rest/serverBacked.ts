import Backbone from 'backbone';
import type { Synced, SyncOptions } from './WebApi';
import { webApiHolder } from './webApiHolder';

declare module 'backbone' {
  interface PersistenceOptions {
    /** Called when the request ends without a status. */
    failed?: () => void;
    /** Keeps asking until an answer comes; see `RequestRecord`. */
    onLost?: () => void;
    service?: string;
  }
}

/** The framework's types promise its own transport's object; callers get a `RequestHandle`. */
function sync(method: string, model: Synced, options?: SyncOptions): JQueryXHR {
  return webApiHolder.requireClient().sync(method, model, options) as unknown as JQueryXHR;
}

export class BaseModel<
  Attributes extends Backbone.ObjectHash = Backbone.ObjectHash,
> extends Backbone.Model<Attributes> {
  /** Empty: the client puts the root in front of every path. */
  get apiRoot(): string {
    return '';
  }

  override sync(method: string, model: Synced, options?: SyncOptions): JQueryXHR {
    return sync(method, model, options);
  }
}

export class BaseCollection<Item extends Backbone.Model = Backbone.Model> extends Backbone.Collection<Item> {
  get apiRoot(): string {
    return '';
  }

  override sync(method: string, collection: Synced, options?: SyncOptions): JQueryXHR {
    return sync(method, collection, options);
  }
}

export class TypingUsersCollection extends BaseCollection {
  override modelId(attributes: { userID?: string }): string | undefined {
    return attributes.userID;
  }
}
