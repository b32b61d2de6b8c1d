import clsx from 'clsx';
import type { HTMLAttributes, SVGAttributes } from 'react';
import './icons.css';

export enum ICON_TYPE {
  OUTLINED = 'outlined',
  FILLED = 'filled',
  DOUBLE_COLOR = 'double-color',
}

export interface IconProps extends HTMLAttributes<HTMLSpanElement> {
  /** The edge in pixels. Without it the icon is as large as the text around it. */
  size?: number;
  type?: ICON_TYPE;
  svgProps?: SVGAttributes<SVGSVGElement>;
}

/** Icons are decoration unless they are given an `aria-label`. */
export function IconWrapper({ className, svgProps, size, style, type: _variant, children, ...rest }: IconProps) {
  return (
    <span
      role={rest['aria-label'] ? 'img' : undefined}
      {...rest}
      className={clsx('ui-kit__icon', className)}
      style={size === undefined ? style : { fontSize: size, ...style }}
    >
      <svg aria-hidden="true" width="1em" height="1em" {...svgProps}>
        {children}
      </svg>
    </span>
  );
}
