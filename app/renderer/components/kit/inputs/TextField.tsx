/*
 * Renders a labelled text input inside a frame. Props split three ways: those named in the
 * signature go to the label, the frame or the input, `inputProps` goes to the input alone, and
 * whatever is left lands on the outer div.
 */
import clsx from 'clsx';
import { type ComponentProps, type ReactNode, type Ref, useId } from 'react';
import styles from './fields.module.css';
import { InputLabel } from './InputLabel';
import { type FrameProps, InputWrapper } from './InputWrapper';

/**
 * These keys are also omitted from the div's props below, so `onChange` and `defaultValue` keep
 * the input's types instead of clashing with the div's.
 */
type InputAttributes = Pick<
  ComponentProps<'input'>,
  'type' | 'name' | 'placeholder' | 'value' | 'defaultValue' | 'onChange' | 'required'
>;

export interface TextFieldProps
  extends FrameProps,
    InputAttributes,
    Omit<ComponentProps<'div'>, keyof InputAttributes> {
  labelText?: ReactNode;
  inputRef?: Ref<HTMLInputElement>;
  /**
   * Spread last on the input, so a key given here replaces the one set before it, `className`
   * included.
   */
  inputProps?: ComponentProps<'input'>;
  inputClasses?: string;
  wrapperClasses?: string;
}

export function TextField({
  labelText,
  id,
  start,
  end,
  inputType,
  type = 'text',
  name,
  placeholder,
  value,
  defaultValue,
  onChange,
  required = false,
  disabled = false,
  readOnly = false,
  focused,
  error = false,
  inputRef,
  inputProps,
  inputClasses,
  wrapperClasses,
  className,
  ...rest
}: TextFieldProps) {
  const ownId = useId();
  // A caller's `id` goes to the input and not to the outer div, because the label's `htmlFor` has
  // to point at the input. Without one the generated id links the two.
  const inputId = id ?? ownId;
  return (
    <div {...rest} className={clsx(styles.root, className)}>
      {labelText && (
        <InputLabel htmlFor={inputId} disabled={disabled} required={required}>
          {labelText}
        </InputLabel>
      )}
      <InputWrapper className={wrapperClasses} {...{ start, end, inputType, disabled, readOnly, focused, error }}>
        <input
          id={inputId}
          ref={inputRef}
          className={clsx(styles.input, 'typography-body-13', inputClasses)}
          aria-invalid={error || undefined}
          {...{ type, name, placeholder, required, disabled, readOnly, value, defaultValue, onChange }}
          {...inputProps}
        />
      </InputWrapper>
    </div>
  );
}
