export { SliderRangeComponent } from './SliderRangeComponent';
export { SliderRangeModel } from './SliderRangeModel';
