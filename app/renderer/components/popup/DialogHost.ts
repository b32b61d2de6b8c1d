import type { DialogChanges, DialogOptions } from '../../core/alerts';
import { APP_EVENTS, channel } from '../../core/bus';
import { isUnasked } from '../focus';
import { ConfirmModalView } from './ConfirmModalView';

const KINDS = ['form', 'question', 'notice'] as const;

type Kind = (typeof KINDS)[number];

function kindOf({ subview, submits }: DialogOptions): Kind {
  if (subview) return 'form';
  return submits?.length ? 'question' : 'notice';
}

/**
 * Shows what is asked and told, on every page. One of a kind, or of a topic, is open at a time. A notice takes away neither a
 * question nor what the user is filling in, and a question that comes by itself takes no other's place.
 */
class DialogHost {
  private readonly shown = new Map<string, ConfirmModalView>();
  private hasSession = true;

  /** Answers the way to stop. */
  start(): () => void {
    this.hasSession = true;
    const open = (options: DialogOptions) => {
      if (!this.hasSession && !options.isForSignIn) options.closed?.();
      else this.open(options);
    };
    const change = (changes: DialogChanges) => this.change(changes);
    const app = channel('app-channel');
    app.on(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, open);
    app.on(APP_EVENTS.APP_CONFIRM_MODAL_CHANGE, change);
    return () => {
      app.off(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, open);
      app.off(APP_EVENTS.APP_CONFIRM_MODAL_CHANGE, change);
      this.closeAll();
    };
  }

  beginSession(): void {
    this.hasSession = true;
  }

  /** A request of the session may fail long after it, beside the next user's sign-in. */
  endSession(): void {
    this.hasSession = false;
    this.closeAll();
  }

  closeAll(): void {
    for (const dialog of [...this.shown.values()]) dialog.remove();
  }

  private open(options: DialogOptions): void {
    const kind = kindOf(options);
    // What the user has not just asked for stands aside, and leaves them the page and the keyboard. Forms open by no other way.
    const isAside = kind !== 'form' && isUnasked();
    const topic = options.topic ?? (isAside && kind === 'question' ? `${options.title} ${options.subtitle}` : kind);
    this.shown.get(topic)?.remove();
    const dialog = new ConfirmModalView({ ...options, isAside });
    this.shown.set(topic, dialog);
    dialog.on('remove', () => {
      if (this.shown.get(topic) === dialog) this.shown.delete(topic);
    });
    dialog.open();
  }

  private change(changes: DialogChanges): void {
    const kind = KINDS.find((each) => this.shown.has(each));
    if (kind) this.shown.get(kind)?.handleChangeData(changes);
  }
}

export const dialogHost = new DialogHost();
