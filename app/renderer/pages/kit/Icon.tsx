/*
 * Draws the SVG root of an icon, hidden from assistive technology, so a button around it needs its
 * own name.
 */
import type { SVGProps } from 'react';

type RootProps = 'className' | 'style' | 'width' | 'height' | 'viewBox' | 'fill' | 'children';

type IconProps = Pick<SVGProps<SVGSVGElement>, RootProps>;

export function Icon(props: IconProps) {
  return <svg aria-hidden="true" xmlns="http://www.w3.org/2000/svg" {...props} />;
}
