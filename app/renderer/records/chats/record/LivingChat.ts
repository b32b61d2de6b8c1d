import type Backbone from 'backbone';
import { BaseModel, type RequestHandle } from '../../../connection/rest';
import { appStateManager } from '../../../core/app-state';
import { deepCopy } from '../../../core/helpers';
import type { SharedChatAttributes } from './attributes';

/**
 * The lifetime of a chat's record. It lives while its maker has not released it, while anybody holds it, and while it
 * is the app state's current chat; for so long it is filed under its present ids.
 */
export abstract class LivingChat<Attributes extends SharedChatAttributes> extends BaseModel<Attributes> {
  /** Known also when the server's entry names none. */
  declare roomID: string | null;
  declare private holders: number;
  declare private isReleased?: boolean;
  declare private isLiving?: boolean;
  declare private unansweredReads?: Set<RequestHandle>;
  /** The latest request for the server's entry. */
  declare entryRequest?: RequestHandle;

  constructor(attributes?: Attributes, options?: Backbone.CombinedModelConstructorOptions<unknown>) {
    super(deepCopy(attributes), options);
    this.roomID ??= null;
    this.holders = 0;
    this.isLiving = !this.validationError;
    if (this.isLiving) this.file();
  }

  preinitialize(): void {
    this.idAttribute = '_id';
  }

  get hasEnded(): boolean {
    return !this.isLiving;
  }

  set(name: string | Partial<Attributes>, value?: unknown, options?: Backbone.ModelSetOptions): this {
    const changes = (typeof name === 'string' ? { [name]: value } : name) as Partial<Attributes>;
    if (changes?.roomID) this.roomID = changes.roomID;
    const result = super.set(changes, typeof name === 'string' ? options : (value as Backbone.ModelSetOptions));
    if (this.isLiving) this.file();
    return result;
  }

  sync(...call: Parameters<BaseModel['sync']>): JQueryXHR {
    const request = super.sync(...call);
    // A write is the user's wish and runs to its end.
    if (call[0] === 'read') {
      this.entryRequest = request as unknown as RequestHandle;
      this.abortAtEnd(this.entryRequest);
    }
    return request;
  }

  /** For those who use a record that somebody else has made. Answers the way to let go. */
  hold(): () => void {
    let isHeld = true;
    this.holders += 1;
    return () => {
      if (isHeld) this.holders -= 1;
      isHeld = false;
      this.endUnlessNeeded();
    };
  }

  /** The maker needs the record no more. Nothing is sent to the server. */
  release(): void {
    this.isReleased = true;
    this.endUnlessNeeded();
  }

  /** The collection that made it has taken it up again. */
  revive(): void {
    this.isReleased = false;
    this.isLiving = true;
    this.file();
  }

  /** Whoever still holds it: no record outlives its session. */
  end(): void {
    this.isLiving = false;
    this.unfile();
    this.stopListening();
    for (const request of this.unansweredReads ?? []) request.abort();
  }

  /** A read that was lost stays noted, because it may be sent again when the network is back. */
  protected abortAtEnd(request: RequestHandle): void {
    const reads = this.unansweredReads ?? new Set();
    this.unansweredReads = reads.add(request);
    request.then(
      () => reads.delete(request),
      ({ status }) => status !== 0 && reads.delete(request),
    );
  }

  protected abstract file(): void;

  protected abstract unfile(): void;

  private endUnlessNeeded(): void {
    if (!this.isLiving || !this.isReleased || this.holders > 0) return;
    if (appStateManager.getCurrentChat() === (this as Backbone.Model)) {
      this.stopListening(appStateManager.state).listenTo(appStateManager.state, 'change:chat', this.endUnlessNeeded);
    } else {
      this.end();
    }
  }
}
