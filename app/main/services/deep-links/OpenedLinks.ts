import type { Application } from '../../../runtime/api';
import { hasOwnScheme } from '../../../shared/records';

/**
 * The links that the desktop opens while the application runs. The installed desktop entry starts the program with
 * the link, so each arrives as a second start. Those that come before anybody listens are kept, in their order.
 */
export class OpenedLinks {
  private readonly kept: string[] = [];
  private listener?: (link: string) => void;

  constructor(app: Application) {
    app.on('secondStart', (args) => {
      this.kept.push(...args.filter(hasOwnScheme));
      this.deliver();
    });
  }

  onRequest(listener: (link: string) => void): void {
    this.listener = listener;
    this.deliver();
  }

  private deliver(): void {
    if (!this.listener) return;
    for (const link of this.kept.splice(0)) this.listener(link);
  }
}
