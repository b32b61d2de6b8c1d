import { channel } from '../bus';
import { LinkedList } from './LinkedList';

/** The views that wait for one key. Each stands once, the latest on top, and only the top one gets a press. */
export class KeyStack {
  private readonly viewIds = new LinkedList<string>();

  constructor(private readonly eventPrefix: 'escape' | 'enter') {}

  add(viewId: string): void {
    this.remove(viewId);
    this.viewIds.append(viewId);
  }

  remove(viewId: string): void {
    this.viewIds.removeElementByValue(viewId);
  }

  press(event: Pick<KeyboardEvent, 'preventDefault'>): void {
    if (this.viewIds.length === 0) return;
    event.preventDefault();
    const name: `${'escape' | 'enter'}.${string}` = `${this.eventPrefix}.${this.viewIds.pop()}`;
    channel('app-channel').trigger(name, event as KeyboardEvent);
  }
}
