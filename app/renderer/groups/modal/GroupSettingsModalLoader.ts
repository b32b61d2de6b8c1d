import Backbone from 'backbone';
import { holdKeysFor } from '../../components/focus';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import type { GroupModalOptions } from './modalOptions';

/** Stands for the group modal, whose code is loaded at its first use. The modal puts itself into the modal host. */
export class GroupSettingsModalLoader extends Backbone.View<undefined> {
  /** From the first `render` until the modal has closed. */
  isRendered = false;
  private modal?: Backbone.View<undefined>;

  constructor(private readonly modalOptions: GroupModalOptions) {
    super();
  }

  render(): this {
    if (!this.isRendered) void holdKeysFor(this.load());
    return this;
  }

  open(): this {
    return this.render();
  }

  remove(): this {
    this.isRendered = false;
    this.modal?.remove();
    this.modal = undefined;
    return super.remove();
  }

  private async load(): Promise<void> {
    this.isRendered = true;
    const isSameSession = loginUserManager.watchSession();
    const code = await import('./GroupSettingsModalView').catch(() => void tell('something-went-wrong'));
    if (!code || !isSameSession()) this.remove();
    if (!code || !this.isRendered) return;
    this.modal = new code.GroupSettingsModalView(this.modalOptions).open();
    this.modal.once('closed', () => {
      this.modal = undefined;
      this.remove();
    });
  }
}
