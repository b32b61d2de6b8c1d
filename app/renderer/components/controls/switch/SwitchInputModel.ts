import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

interface SwitchAttributes {
  title?: string;
  checked?: boolean;
  /** A class of the switch itself; "slide--red" makes it red when on. */
  classEl?: string;
  classTitle?: string;
  onToggle?(checked: boolean): unknown;
}

@Model({ defaults: { title: '', checked: false } })
export class SwitchInputModel extends ControlModel<SwitchAttributes> {
  @Attribute checked!: boolean;

  toggle(checked: boolean): void {
    this.checked = checked;
    this.get('onToggle')?.(checked);
  }
}
