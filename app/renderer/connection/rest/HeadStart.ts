import { httpType } from '../../core/consts';
import type { OutgoingRequest, RequestHandler } from './chain';
import { RequestHandle } from './RequestHandle';

type Read = Pick<OutgoingRequest, 'url' | 'address' | 'headers'>;
/** Tells a request how the read that left in its place has ended. */
type Outcome = (request: OutgoingRequest) => void;

const keyOf = ({ address, headers }: Read) => JSON.stringify([address, headers]);

/** Sends reads whose readers are still being made. The first request that is the same takes over the one under way. */
export class HeadStart implements RequestHandler {
  private readonly underWay = new Map<string, { handle: RequestHandle; outcome: Promise<Outcome> }>();

  constructor(private readonly transport: RequestHandler) {}

  begin(read: Read): void {
    const handle = new RequestHandle({ onAbort() {}, onEnd() {} });
    const outcome = new Promise<Outcome>((resolve) => {
      this.transport.handle({
        ...read,
        type: httpType.GET,
        handle,
        success: (...answer) => resolve((request) => request.success(...answer)),
        error: (...failure) => resolve((request) => request.error(...failure)),
      });
    });
    this.underWay.set(keyOf(read), { handle, outcome });
  }

  /** Whoever asks from now on wants to know how things are now. */
  end(): void {
    this.underWay.clear();
  }

  handle(request: OutgoingRequest): void {
    const key = keyOf(request);
    const early = request.type === httpType.GET ? this.underWay.get(key) : undefined;
    if (!early) {
      this.transport.handle(request);
      return;
    }
    this.underWay.delete(key);
    request.handle.attempt = early.handle;
    void early.outcome.then((tell) => tell(request));
  }
}
