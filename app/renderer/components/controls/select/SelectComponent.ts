/*
 * Draws the value line of a select and opens its list as a separate panel. The list is opened from
 * the value line or by the owner through showOverlay; `isAnchoredAtValue` records which, and
 * openPanel measures the matching element to place the panel. A choice in the panel goes to the
 * shared model, whose change event comes back here, raises "selected" and draws the line again.
 */
import { Event, ListenToModel } from '../../../core/mvc';
import { keepFocus } from '../../focus';
import { BaseView, View } from '../../view';
import template from './SelectComponent.hbs';
import type { SelectInputModel } from './SelectInputModel';
import { SelectPanelComponent } from './SelectPanelComponent';
import '../controls.css';
import './select.css';

const DEFAULT_WIDTH_PX = 200;

/** Raises "selected" with the new item whenever the model's value changes, whoever changed it. */
@View({ className: 'settings-list__item select-wrapper' })
export class SelectComponent<Item = unknown> extends BaseView<SelectInputModel<Item>, { position?: 'top' | 'bottom' }> {
  declare minWidth: number;
  declare isNeedPreview: boolean;
  declare private isAnchoredAtValue: boolean;

  initialize(): void {
    this.minWidth = this.model.get('minWidth') ?? DEFAULT_WIDTH_PX;
    this.isNeedPreview = this.model.get('isNeedPreview') ?? true;
  }

  @Event('click .select__value')
  handleValueClick(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    event.stopPropagation();
    this.isAnchoredAtValue = true;
    this.openPanel();
  }

  @Event('keydown .select__value')
  handleValueKey(event: JQuery.TriggeredEvent): void {
    if (event.key === 'ArrowDown' || event.key === 'ArrowUp') this.handleValueClick(event);
  }

  @ListenToModel('change:value')
  onChangeValue(): void {
    this.trigger('selected', this.model.value);
    this.render();
  }

  showOverlay(): void {
    this.isAnchoredAtValue = false;
    this.openPanel();
  }

  @ListenToModel('change:items')
  render(): this {
    // Has to be read before the panel is removed. A list that was open is opened again at the same
    // anchor, since the flag has not changed.
    const wasOpen = this.getSubview('panel')?.el.isConnected;
    this.removeSubview('panel');
    const data = { ...this.model.toJSON(), isNeedPreview: this.isNeedPreview, id: this.cid };
    keepFocus(this.el, () => this.$el.html(template(data)));
    if (wasOpen) this.openPanel();
    return this;
  }

  private openPanel(): void {
    const value = this.isAnchoredAtValue ? this.$('.select__value')[0] : undefined;
    const anchor = value ?? (this.isNeedPreview ? this.el : (this.model.get('keyElem') ?? this.el));
    // With a button from 400 to 440 px and the default width of 200, `left` becomes 240, so the
    // right edges meet; near the left edge of the window it stops at 0.
    const { top, bottom, right, width } = anchor.getBoundingClientRect();
    // Over its own line it is exactly as wide; long options wrap.
    const panelWidth = value ? width : this.minWidth;
    // Goes before the new panel: the old one's "remove" sets aria-expanded to false, which must
    // not come after the true below.
    this.removeSubview('panel');
    const panel = new SelectPanelComponent({
      model: this.model,
      options: {
        // It covers its own value line, but not a button of the owner's, which also closes it.
        bounds: { top: this.isNeedPreview ? top : bottom },
        minWidth: `${panelWidth}px`,
        top: value ? '0px' : '5px',
        left: Math.max(0, right - panelWidth),
        position: this.options.position ?? 'bottom',
        keyElem: this.model.get('keyElem'),
      },
    });
    if (value) panel.$el.css({ width, maxWidth: 'none' });
    this.registerSubview('panel', panel);

    const $value = this.$('.select__value').attr('aria-expanded', 'true');
    panel.once('remove', () => $value.attr('aria-expanded', 'false'));
    panel.render();
  }
}
