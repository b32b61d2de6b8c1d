export { Checkbox } from './Checkbox';
export { InputLabel } from './InputLabel';
export { INPUT_TYPE, InputWrapper } from './InputWrapper';
export { SearchField } from './SearchField';
export { TextField } from './TextField';
