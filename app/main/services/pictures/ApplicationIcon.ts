import { ApplicationIconColorScheme, NATIVE_ICON_SIZE, paintedLogoShapes } from '../../../shared/logo';

export interface ApplicationIconProps {
  /** In pixels. */
  size: number;
  scheme?: ApplicationIconColorScheme;
  /** CSS declarations for the logo itself, not for its children. */
  style?: string;
  /** SVG markup, laid over the logo in the logo's own units. */
  children?: string;
}

export function ApplicationIcon({
  size,
  scheme = ApplicationIconColorScheme.Default,
  style = '',
  children = '',
}: ApplicationIconProps): string {
  const shapes = paintedLogoShapes(scheme);
  const gradients = shapes.map(
    ({ bottom, top }, index) => `<linearGradient id="logo-${index}" x1="0" y1="1" x2="0" y2="0">
      <stop offset="0%" stop-color="${bottom}"/><stop offset="100%" stop-color="${top}"/>
    </linearGradient>`,
  );
  const paths = shapes.map(({ path }, index) => `<path d="${path}" fill="url(#logo-${index})"/>`);
  const viewBox = `0 0 ${NATIVE_ICON_SIZE} ${NATIVE_ICON_SIZE}`;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="${viewBox}">
    <defs style="${style}">${gradients.join('')}</defs>
    <g fill="none" fill-rule="evenodd" style="${style}">${paths.join('')}</g>
    ${children}
  </svg>`;
}
