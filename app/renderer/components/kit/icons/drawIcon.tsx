// biome-ignore-all lint/correctness/noComponentHookFactories: called once per component, when its module loads
import clsx from 'clsx';
import type { ReactNode, SVGAttributes } from 'react';
import { type ICON_TYPE, type IconProps, IconWrapper } from './IconWrapper';

/** The kit's pen: a 24 grid, lines 1.5 wide with round ends, in the colour of the text. */
const PEN: SVGAttributes<SVGSVGElement> = {
  viewBox: '0 0 24 24',
  fill: 'none',
  stroke: 'currentColor',
  strokeWidth: 1.5,
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
};

export const line = (d: string) => <path d={d} />;

export const solid = (d: string) => <path d={d} fill="currentColor" />;

/** The picture with a stroke through it, and a gap beside the stroke that keeps both readable. */
export const crossed = (shapes: ReactNode) => (
  <>
    <g className="ui-kit__icon-cut">{shapes}</g>
    <path d="m4 4 16 16" />
  </>
);

export function drawIcon(ownClass: string | undefined, shapes: ReactNode, svgProps = PEN) {
  return function KitIcon(props: IconProps) {
    return (
      <IconWrapper {...props} className={clsx(ownClass, props.className)} svgProps={svgProps}>
        {shapes}
      </IconWrapper>
    );
  };
}

/** An icon with several pictures. A type that it has no picture for shows the usual one. */
export function drawVariants<Usual extends ICON_TYPE>(
  block: string,
  usual: Usual,
  pictures: Record<Usual, ReactNode> & Partial<Record<ICON_TYPE, ReactNode>>,
) {
  return function KitIcon(props: IconProps) {
    const type = props.type && pictures[props.type] ? props.type : usual;
    return (
      <IconWrapper {...props} className={clsx(`${block}--${type}`, props.className)} svgProps={PEN}>
        {pictures[type]}
      </IconWrapper>
    );
  };
}
