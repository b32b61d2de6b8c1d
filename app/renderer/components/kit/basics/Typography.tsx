/*
 * Draws text in one of the kit's type styles; the type picks the class and, unless `component` is
 * given, the element.
 */
import clsx from 'clsx';
import type { AllHTMLAttributes, ElementType, Ref } from 'react';
import styles from './Typography.module.css';
import { FONT_TYPE, type TypographyType, tags, typographyClasses } from './typographyTypes';

export interface TypographyProps extends AllHTMLAttributes<HTMLElement> {
  ref?: Ref<HTMLElement>;
  component?: ElementType;
  typographyType?: TypographyType;
  withoutWrap?: boolean;
}

export function Typography({
  component,
  typographyType = FONT_TYPE.BODY_13,
  color = 'inherit',
  withoutWrap = false,
  className,
  style,
  ...rest
}: TypographyProps) {
  const Root: ElementType = component ?? tags[typographyType];
  // In a custom property `inherit` means the parent's variable, so a text without a colour still
  // carries that of an outer text. Hence the `colored` class is added only when a colour is given
  // here.
  return (
    <Root
      {...rest}
      className={clsx(
        styles.root,
        typographyClasses[typographyType],
        withoutWrap && styles.withoutWrap,
        color !== 'inherit' && styles.colored,
        className,
      )}
      style={{ '--typography-color': color, ...style }}
    />
  );
}
