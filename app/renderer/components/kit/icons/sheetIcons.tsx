/*
 * Draws file sheets that are taller than wide, one with the extension written on it and one with
 * text lines over a gradient. Both go straight to `IconWrapper`, because they need a prop or a
 * hook at render time that `drawIcon` has no place for.
 */
import clsx from 'clsx';
import { useId } from 'react';
import { FILE_SHEET } from '../../../../ui/icon/glyphs';
import { type IconProps, IconWrapper } from './IconWrapper';

/**
 * The height of 1.2em matches the canvas, 36 / 30 = 1.2. Both sizes override the square 1em that
 * the wrapper sets first.
 */
const CANVAS = { viewBox: '0 0 30 36', fill: 'none', width: '1em', height: '1.2em' };

export function FileExtensionIcon({ fileExtensions = '', ...props }: IconProps & { fileExtensions?: string }) {
  // Four wide letters would run over the sheet's edges.
  const fit = fileExtensions.length > 3 ? { textLength: 25, lengthAdjust: 'spacingAndGlyphs' } : undefined;
  return (
    <IconWrapper {...props} className={clsx('ui-kit-icon__file-extension', props.className)} svgProps={CANVAS}>
      <path d={FILE_SHEET.sheet} fill="currentColor" />
      <path className="text-color" d={FILE_SHEET.flap} fillOpacity={0.5} />
      <text className="text-color" fontFamily="Roboto-Medium, Roboto" fontSize={12} fontWeight={400}>
        <tspan x="50%" y="24" {...fit}>
          {fileExtensions}
        </tspan>
      </text>
    </IconWrapper>
  );
}

/**
 * The gradient fades from the text colour to the colour that the `stop` class gives, diagonally
 * across the sheet.
 */
export function NerloDocumentExtensionIcon(props: IconProps) {
  // Ids are shared by the whole page. With a fixed one, several sheets would all point to the
  // first gradient.
  const gradientId = useId();
  return (
    <IconWrapper
      {...props}
      className={clsx('ui-kit-icon__nerlo-document-extension', props.className)}
      svgProps={CANVAS}
    >
      <linearGradient id={gradientId} x2={1} y2={1}>
        <stop offset={0.3} stopColor="currentColor" />
        <stop offset={1} className="stop" />
      </linearGradient>
      <path d={FILE_SHEET.sheet} fill={`url(#${gradientId})`} />
      <path className="text-color" d={FILE_SHEET.flap} fillOpacity={0.5} />
      <path className="lines" d="M8 17h14M8 22h14M8 27h8" strokeWidth={2} strokeLinecap="round" />
    </IconWrapper>
  );
}
