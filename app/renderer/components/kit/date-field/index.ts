export { DateField, type DateFieldProps } from './DateField';
export { DatePart } from './DatePart';
export { DATE_PART, getDatePartValue, VALIDATION_RESULT } from './dateParts';
export { clamp } from './partKeys';
