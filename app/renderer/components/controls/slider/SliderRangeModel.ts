/*
 * Holds the title, bounds, step and value of a slider, by default 100 on a range from 0 to 100.
 */
import { Attribute, Model } from '../../../core/mvc';
import { ControlModel } from '../../view';

interface SliderAttributes {
  title: string;
  min?: number;
  max?: number;
  step?: number;
  value?: number;
}

/** Values are whole percentages. */
@Model({ defaults: { title: '', min: 0, max: 100, step: 1, value: 100 } })
export class SliderRangeModel extends ControlModel<SliderAttributes> {
  @Attribute value!: number;
}
