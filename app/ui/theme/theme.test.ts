/*
 * Checks the style sheets, loaded by the import of '.', through the values the browser computes
 * from them. For each theme, variablesOf sets up a pair of nested blocks and returns a reader of
 * custom properties; the tests compare what it reads with contrast limits, a notation and the
 * constants shared with other code.
 */
import { expect, onTestFinished, test } from 'vitest';
import { ApplicationIconColorScheme, paintedLogoShapes } from '../../shared/logo';
import type { Theme } from '../../shared/records';
import { THEME_GROUNDS } from '../../shared/themeGrounds';
import '.';

const themes = ['classic', 'light', 'dark'];

/** Inside a block of another theme: what is declared on the root alone would keep the outer theme's value. */
function variablesOf(theme: string): (name: string) => string {
  const outer = document.body.appendChild(document.createElement('div'));
  // Works only while a test runs, and clears the blocks away even if that test fails.
  onTestFinished(() => outer.remove());
  outer.dataset.theme = theme === 'dark' ? 'light' : 'dark';
  const inner = outer.appendChild(document.createElement('div'));
  inner.dataset.theme = theme;
  return (name) => getComputedStyle(inner).getPropertyValue(`--${name}`);
}

/**
 * The contrast ratio of WCAG. Sorting puts the lighter colour first, so the order of arguments
 * does not matter; white and black give 1.05 / 0.05 = 21.
 */
function contrast(...colours: [string, string]): number {
  const [light = 0, dark = 0] = colours.map(luminance).sort((a, b) => b - a);
  return (light + 0.05) / (dark + 0.05);
}

/**
 * Expects #rrggbb and cuts it at 1–3, 3–5 and 5–7. An empty value gives NaN.
 */
function luminance(colour: string): number {
  return [0.2126, 0.7152, 0.0722].reduce((sum, weight, index) => {
    const value = Number.parseInt(colour.slice(1 + index * 2, 3 + index * 2), 16) / 255;
    // Undoes the sRGB curve before weighting: 128 of 255 is 0.502, but counts as about 0.216.
    return sum + weight * (value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4);
  }, 0);
}

test.each(themes)('every text can be read on every surface of "%s"', (theme) => {
  const read = variablesOf(theme);
  const texts = ['default', 'service', 'descr', 'mute', 'active', 'link-hovered', 'danger', 'success', 'status-other'];
  const surfaces = [
    'basic-color',
    'main-header-bg-color',
    'main-field-bg-focus',
    'surface-raised',
    'drop-menu-bg-hover',
    'surface-selected',
  ];
  const pairs = [
    ...texts.flatMap((text) => surfaces.map((surface) => [`color-${text}`, surface] as const)),
    ...['default', 'descr', 'active'].flatMap((text) =>
      ['bubble-incoming', 'bubble-outgoing'].map((bubble) => [`color-${text}`, bubble] as const),
    ),
    ['chat-pill-text', 'chat-pill'] as const,
    ...['main-color-btn', 'main-color-btn-hover', 'red-800', 'tooltip-bg'].map((fill) => ['white', fill] as const),
  ];
  // The negated comparison also catches NaN, so a pair with an undeclared variable fails; "< 4.5"
  // would let it pass. Comparing with an empty list makes a failure name the pairs.
  expect(pairs.filter(([text, surface]) => !(contrast(read(text), read(surface)) >= 4.5))).toEqual([]);
});

test.each(themes)('the colours that code reads are plain hexadecimal in "%s"', (theme) => {
  const read = variablesOf(theme);
  const avatars = Array.from({ length: 18 }, (_, index) => `contact-avatar-icon-${index + 1}`);
  for (const name of ['main-header-bg-color', 'color-active', 'color-link-hovered', ...avatars]) {
    expect(read(name), name).toMatch(/^#[0-9a-f]{6}$/);
  }
});

test.each(themes)('the logo has the colours of the tray icon in "%s"', (theme) => {
  const read = variablesOf(theme);
  // Each shape gives two stops, bottom before top, in the order of the numbered variables.
  expect([1, 2, 3, 4, 5, 6].map((stop) => read(`auth-logo-nerlo-gradient-${stop}`))).toEqual(
    paintedLogoShapes(ApplicationIconColorScheme.Default).flatMap(({ bottom, top }) => [bottom, top]),
  );
});

test.each(themes)('a window begins with the ground of "%s"', (theme) => {
  expect(THEME_GROUNDS[theme as Theme]).toBe(variablesOf(theme)('basic-color'));
});
