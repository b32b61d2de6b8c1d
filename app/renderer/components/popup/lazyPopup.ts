import { holdKeysFor } from '../focus';
import { BaseView } from '../view';

export interface Popup {
  open(): unknown;
  remove(): unknown;
}

type PopupClass<Options> = new (options: Options) => Popup;

/** Stands for a popup whose code is loaded at its first use: rendering opens the popup, removing closes it. */
export function lazyPopup<Options extends object>(
  load: () => Promise<PopupClass<Options>>,
): new (
  options: Options,
) => BaseView<undefined, Options> {
  return class extends BaseView<undefined, Options> {
    declare private isRemoved?: boolean;

    render(): this {
      this.el.hidden = true;
      const opening = load().then((Popup) => {
        this.el.remove();
        if (this.isRemoved) return;
        const popup = new Popup(this.options);
        this.setSubview('popup', popup);
        popup.open();
      });
      void holdKeysFor(opening);
      return this;
    }

    remove(options?: unknown): this {
      this.isRemoved = true;
      return super.remove(options);
    }
  };
}
