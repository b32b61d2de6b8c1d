/*
 * Draws the logo as an inline SVG, each shape filled with its own gradient in the colours of the
 * chosen scheme. Callers can replace the size and other listed attributes, which are spread after
 * the defaults, and lay children over the logo.
 */
import { type SVGProps, useId } from 'react';
import { ApplicationIconColorScheme, NATIVE_ICON_SIZE, paintedLogoShapes } from '../../shared/logo';

type RootProps = 'className' | 'style' | 'width' | 'height' | 'viewBox' | 'fill' | 'children';

interface ApplicationIconProps extends Pick<SVGProps<SVGSVGElement>, RootProps> {
  scheme?: ApplicationIconColorScheme;
}

/** The logo as the tray and the task bar show it, for the small pages. */
export function ApplicationIcon({
  scheme = ApplicationIconColorScheme.Default,
  children,
  ...root
}: ApplicationIconProps) {
  // A fill finds its gradient by id in the whole document, so two icons on one page need different
  // ids. The index tells the shapes of one icon apart.
  const id = useId();
  const shapes = paintedLogoShapes(scheme).map((shape, index) => ({ ...shape, gradientId: `${id}-${index}` }));
  const viewBox = `0 0 ${NATIVE_ICON_SIZE} ${NATIVE_ICON_SIZE}`;
  return (
    <svg aria-hidden="true" width={16} height={16} viewBox={viewBox} fill="none" {...root}>
      <defs style={root.style}>
        {shapes.map(({ gradientId, bottom, top }) => (
          <linearGradient key={gradientId} id={gradientId} x1="0" y1="1" x2="0" y2="0">
            <stop offset="0%" stopColor={bottom} />
            <stop offset="100%" stopColor={top} />
          </linearGradient>
        ))}
      </defs>
      <g fill="none" fillRule="evenodd" style={root.style}>
        {shapes.map(({ gradientId, path }) => (
          <path key={gradientId} d={path} fill={`url(#${gradientId})`} />
        ))}
      </g>
      {children}
    </svg>
  );
}
