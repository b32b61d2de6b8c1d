/*
 * Checks styleFaults with small sources, each beside a theme that declares two variables: some
 * must give exactly one fault, the others none.
 */
import { expect, test } from 'vitest';
import { styleFaults } from './styleFaults';

/**
 * The theme names colours itself and still adds no fault to the results, as it is the one sheet
 * that may.
 */
const theme = { path: 'app/ui/theme/theme.css', text: ':root { --red-800: #d33636; --white: white; }' };
const slider = { path: 'app/slider.ts', text: "input.style.setProperty('--filled', '50%');" };

// The line counts from the start of the file, so a leading line break makes it 2. In
// `.a--wide:hover`, `--wide` follows a letter and thus declares nothing.
test.each([
  ['a.css', 'a {\n  color: #fff;\n}', 'a.css:2 names the colour "#fff"'],
  ['a.css', 'a { box-shadow: 0 0 1px rgb(0 0 0 / 5%) }', 'a.css:1 names the colour "rgb("'],
  ['a.css', 'a { &:hover { --fill: LightGray; } }', 'a.css:1 names the colour "LightGray"'],
  ['a.css', 'a { color: var(--red-801, inherit); }', 'a.css:1 uses --red-801'],
  ['a.css', '.a--wide:hover { top: var(--wide); }', 'a.css:1 uses --wide'],
  ['icon.ts', "\nconst fill = 'var(--whte)';", 'icon.ts:2 uses --whte'],
])('%s with %j is refused', (path, text, fault) => {
  expect(styleFaults([theme, { path, text }])).toEqual([expect.stringContaining(fault)]);
});

// These only look like faults: `#add` stands in a selector, `white` begins a property's name, and
// the rest hides in a comment, a string or a url. `--filled` is declared by the slider's call.
test.each([
  'a { color: var(--red-800); white-space: pre; background: transparent; fill: currentColor; }',
  'a { background: color-mix(in srgb, var(--white) 20%, transparent); }',
  'a:hover #add .slide--red, a:not(.black) { /* was #fff: too white; */ content: "#123"; fill: url(#fade); }',
  'a { --own: 2px; width: calc(var(--own) + var(--filled)); }',
])('%s passes', (text) => {
  expect(styleFaults([theme, slider, { path: 'a.css', text }])).toEqual([]);
});
