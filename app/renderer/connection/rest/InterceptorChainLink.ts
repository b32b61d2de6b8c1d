/*
 * Binds an interceptor to the handler that follows it, so that the pair acts as one handler.
 */
import type { Interceptor, OutgoingRequest, RequestHandler } from './chain';

export class InterceptorChainLink implements RequestHandler {
  constructor(
    private readonly interceptor: Interceptor,
    private readonly next: RequestHandler,
  ) {}

  handle(request: OutgoingRequest): void {
    this.interceptor.handle(request, this.next);
  }
}
