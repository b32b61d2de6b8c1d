/** The side of the square that the logo and its badge are drawn in, whatever their size in pixels. */
export const NATIVE_ICON_SIZE = 44;

/** Three speech bubbles whose corners meet in the middle: lower right, lower left, upper. */
export const LOGO_SHAPES = [
  'M26.5 23.5h7.25a10.25 10.25 0 1 1-10.25 10.25V26.5a3 3 0 0 1 3-3Z',
  'M17.5 23.5h-7.25A10.25 10.25 0 1 0 20.5 33.75V26.5a3 3 0 0 0-3-3Z',
  'M22 0a10.25 10.25 0 0 1 0 20.5h-7.25a3 3 0 0 1-3-3v-7.25A10.25 10.25 0 0 1 22 0Z',
] as const;

export enum ApplicationIconColorScheme {
  Default = 0,
  Monochrome = 1,
}

export const ApplicationIconColor = {
  [ApplicationIconColorScheme.Default]: {
    authLogoNerloGradient1: '#9BDA32',
    authLogoNerloGradient2: '#6EA70E',
    authLogoNerloGradient3: '#4EB7E5',
    authLogoNerloGradient4: '#328BCB',
    authLogoNerloGradient5: '#FF8745',
    authLogoNerloGradient6: '#D13700',
  },
  [ApplicationIconColorScheme.Monochrome]: {
    authLogoNerloGradient1: 'black',
    authLogoNerloGradient2: 'black',
    authLogoNerloGradient3: 'black',
    authLogoNerloGradient4: 'black',
    authLogoNerloGradient5: 'black',
    authLogoNerloGradient6: 'black',
  },
};

/** Each shape with the two ends of its upright gradient. */
export function paintedLogoShapes(scheme: ApplicationIconColorScheme): { path: string; bottom: string; top: string }[] {
  const colors = ApplicationIconColor[scheme];
  return [
    { path: LOGO_SHAPES[0], bottom: colors.authLogoNerloGradient1, top: colors.authLogoNerloGradient2 },
    { path: LOGO_SHAPES[1], bottom: colors.authLogoNerloGradient3, top: colors.authLogoNerloGradient4 },
    { path: LOGO_SHAPES[2], bottom: colors.authLogoNerloGradient5, top: colors.authLogoNerloGradient6 },
  ];
}
