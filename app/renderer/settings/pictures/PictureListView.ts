import type { SelectInputModel } from '../../components/controls/select';
import { keepFocus } from '../../components/focus';
import { BaseView } from '../../components/view';
import { config } from '../../core/config';
import { getNewGUIDString } from '../../core/helpers';
import { Event, ListenToModel } from '../../core/mvc';
import { UploadAddresses } from '../../records/settings';
import { settingsTexts } from '../settingsTexts';
import { checkBackgroundMimeType } from './checkBackgroundMimeType';
import template from './PictureListView.hbs';
import './PictureListView.css';

export interface PictureTile {
  name: 'noop' | 'bokeh' | 'chromakey' | 'pattern';
  /** A shipped picture's path, or an uploaded one's data URL. Without either the tile shows that there is none. */
  picture?: string;
  isUploaded?: boolean;
}

/**
 * Tiles to choose a background from. Raises "selected" with each new choice, and "upload:background" and
 * "remove:background" for pictures of the user's own, which the section keeps.
 */
export abstract class PictureListView<Item extends { background?: string }> extends BaseView<SelectInputModel<Item>> {
  /** Ends when the file that was chosen has its tile. Absent while none is being read. */
  declare reading?: Promise<void>;
  declare private uploads: UploadAddresses;

  /** Of an item as the model's `valueFn` gives it. */
  protected abstract describe(value: Item): PictureTile;
  protected abstract itemOfUpload(id: string): Item;

  initialize(): void {
    this.uploads = new UploadAddresses();
  }

  @ListenToModel('change:items')
  render(): this {
    const { t } = settingsTexts();
    const tiles = this.model.viewItems.map(({ value }) => this.describe(value as Item));
    const uploads = this.uploads.hold(tiles.map(({ isUploaded, picture }) => (isUploaded && picture) || ''));
    let number = 0;
    const drawn = tiles.map(({ name, picture, isUploaded }, index) => {
      if (name === 'chromakey') number++;
      const address = isUploaded ? uploads[index] : picture && config.HostBasePrefix + picture;
      const isPattern = name === 'pattern';
      return { name: t(name, { number }), removeLabel: t('remove', { number }), isUploaded, isPattern, address };
    });
    // The system's picker may be open meanwhile, and answers the input that opened it.
    const $input = this.$('#newImage').detach();
    keepFocus(this.el, () => this.$el.html(template({ tiles: drawn, addLabel: t('add') })));
    if ($input.length > 0) this.$('#newImage').replaceWith($input);
    this.markSelected();
    return this;
  }

  @ListenToModel('change:value')
  onChangeValue(): void {
    this.trigger('selected', this.model.value);
    this.markSelected();
  }

  @Event('click .js-tile')
  select(event: JQuery.ClickEvent): void {
    this.model.select(indexOf(event));
  }

  @Event('click .background-list__badge')
  delete(event: JQuery.ClickEvent): void {
    const { background } = this.model.delete(indexOf(event));
    this.trigger('remove:background', background);
  }

  @Event('click .js-add')
  chooseFile(): void {
    this.$('#newImage').trigger('click');
  }

  @Event('change #newImage')
  upload(event: JQuery.ChangeEvent<unknown, unknown, unknown, HTMLInputElement>): void {
    const reading = checkBackgroundMimeType(event, (base64) => {
      const id = getNewGUIDString();
      const item = this.itemOfUpload(id);
      this.trigger('upload:background', { id, base64 });
      this.model.items = [...this.model.items, item];
      this.model.value = item;
    }).finally(() => {
      if (this.reading === reading) this.reading = undefined;
    });
    this.reading = reading;
  }

  remove(options?: unknown): this {
    this.uploads.hold([]);
    return super.remove(options);
  }

  private markSelected(): void {
    for (const [index, item] of this.model.viewItems.entries()) {
      const isSelected = Boolean(item.selected);
      const $item = this.$(`[data-index="${index}"]`).toggleClass('background-list__item--active', isSelected);
      $item.children('.js-tile').attr('aria-pressed', String(isSelected));
    }
  }
}

function indexOf({ currentTarget }: JQuery.ClickEvent): number {
  return Number(currentTarget.closest('[data-index]').dataset.index);
}
