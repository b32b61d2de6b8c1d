import type { Interceptor, OutgoingRequest, RequestHandler } from './requests';

export class InterceptorChainLink implements RequestHandler {
  constructor(
    private readonly interceptor: Interceptor,
    private readonly next: RequestHandler,
  ) {}

  handle(request: OutgoingRequest): void {
    this.interceptor.handle(request, this.next);
  }
}
