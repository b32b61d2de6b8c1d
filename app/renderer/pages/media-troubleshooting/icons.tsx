/*
 * Draws the window's glyphs on the shared `Icon` root, which hides them from assistive technology:
 * the element around a glyph has to carry the name. Paths are written in units of the `viewBox`.
 */
import { Icon } from '../kit';

export function CloseIcon() {
  return (
    <Icon className="glyph" width={16} height={16} viewBox="0 0 16 16">
      <path d="m3 3 10 10M13 3 3 13" />
    </Icon>
  );
}

export function InfoIcon() {
  return (
    <Icon className="glyph svg-icon__info--clickable svg-icon__info" width={16} height={16} viewBox="0 0 16 16">
      <circle cx="8" cy="8" r="7" />
      <path d="M8 7.5v4M8 4.75h.01" />
    </Icon>
  );
}

/**
 * A grid of 24 units drawn at 36 pixels, so one unit is 1.5 pixels.
 */
export function CameraTroubleIcon() {
  return (
    <Icon className="glyph" width={36} height={36} viewBox="0 0 24 24">
      <rect x="2.5" y="6" width="13.5" height="12" rx="3" />
      <path d="m16 10.5 5.5-3v9l-5.5-3M9.25 9.25v3M9.25 14.75h.01" />
    </Icon>
  );
}
