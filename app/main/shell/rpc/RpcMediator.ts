/*
 * Keeps at most one binding per page and passes incoming calls, subscriptions and unsubscriptions
 * to it. For the first two, the sender's contents pick the binding and the channel named in the
 * message must match its router; otherwise a call gets NOT_OPEN as its outcome and a subscription
 * gets it as a notice. Opening a page again releases its former binding.
 */
import type { Contents, Off, Sender } from '../../../runtime/api';
import { IpcRpcEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import type { RpcChannel, RpcFailure } from '../../../shared/rpc';
import { EventMediator, sendToPage } from '../channels';
import { inject, injectable, TYPES } from '../container';
import type { Router } from './Router';
import { RpcBinding } from './RpcBinding';

const NOT_OPEN: RpcFailure = { code: 'NOT_FOUND', message: 'No router is open for this page on this channel' };

/** Leads each request to the binding of the page that sent it, so that no page can reach another window's. */
@injectable()
export class RpcMediator extends EventMediator {
  private readonly bindings = new Map<Contents, RpcBinding>();

  constructor(@inject(TYPES.Logger) private readonly log: Logger) {
    super(log, 'Request router');
    this.initialize();
  }

  /** The binding ends with its page at the latest. */
  open(page: Contents, router: Router): RpcBinding {
    // Must come before the new entry is set: release runs the old binding's callback, which
    // deletes whatever the map holds for this page.
    this.bindings.get(page)?.release();
    const binding = new RpcBinding(this.log, page, router, () => this.bindings.delete(page));
    this.bindings.set(page, binding);
    return binding;
  }

  protected listen(): Off[] {
    return [
      this.channels.handle(
        IpcRpcEvent.call,
        (from, call) => this.bindingOf(from, call.channel)?.call(call) ?? { error: NOT_OPEN },
      ),
      this.channels.on(IpcRpcEvent.subscribe, (from, subscription) => {
        const binding = this.bindingOf(from, subscription.channel);
        if (binding) return binding.subscribe(subscription);
        return sendToPage(from.contents, IpcRpcEvent.notice, { id: subscription.id, error: NOT_OPEN });
      }),
      this.channels.on(IpcRpcEvent.unsubscribe, (from, id) => this.bindings.get(from.contents)?.unsubscribe(id)),
    ];
  }

  private bindingOf(from: Sender, channel: RpcChannel): RpcBinding | undefined {
    const binding = this.bindings.get(from.contents);
    // An external window asking for 'default' has a binding, but on another channel, and so gets
    // undefined like a page with none.
    return binding?.router.channel === channel ? binding : undefined;
  }
}
