import type { SelectInputModel } from '../../components/controls/select';
import { keepFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { getNewGUIDString } from '../../core/helpers';
import { Event, ListenToModel } from '../../core/mvc';
import { type EffectRecord, EffectType } from '../../records/settings';
import { checkBackgroundMimeType } from '../pictures/checkBackgroundMimeType';
import { settingsTexts } from '../settingsTexts';
import template from './StreamEffectSelectView.hbs';

/**
 * What the camera shows behind the person. Raises "selected" with each new choice, and "upload:background" and
 * "remove:background" for pictures of the user's own, which the section keeps.
 */
@View({ className: 'settings-list__camera-background' })
export class StreamEffectSelectView extends BaseView<SelectInputModel<EffectRecord>> {
  @ListenToModel('change:items')
  render(): this {
    const { t } = settingsTexts();
    let number = 0;
    const tiles = this.model.viewItems.map(({ selected, value }) => {
      const { type, background, uploaded } = value as EffectRecord;
      const isPicture = type === EffectType.ChromaKey;
      if (isPicture) number++;
      return {
        selected,
        name: t(type, { number }),
        isBlur: type === EffectType.Bokeh,
        isPicture,
        isUploaded: uploaded,
        background,
        removeLabel: t('remove', { number }),
      };
    });
    keepFocus(this.el, () => this.$el.html(template({ tiles, addLabel: t('add') })));
    return this;
  }

  @ListenToModel('change:value')
  onChangeValue(): void {
    this.trigger('selected', this.model.value);
    this.render();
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
    void checkBackgroundMimeType(event, (base64) => {
      const id = getNewGUIDString();
      const effect = { type: EffectType.ChromaKey, background: id, uploaded: true };
      this.trigger('upload:background', { id, base64 });
      this.model.items = [...this.model.items, effect];
      this.model.value = effect;
    });
  }
}

function indexOf({ currentTarget }: JQuery.ClickEvent): number {
  return Number(currentTarget.closest('[data-index]').dataset.index);
}
