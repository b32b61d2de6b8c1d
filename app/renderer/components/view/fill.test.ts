/*
 * Checks that refilling an element gives the new markup while untouched nodes stay the very same
 * objects. The table compares structure and identity after each change; the other tests cover
 * content altered by other code and a checkbox altered by the user.
 */
import { expect, test } from 'vitest';
import { fill } from '.';

/** What is kept bears an id. */
test.each<[string, string, string]>([
  ['a name', '<b>Ben</b><p id="text">At <i>ten</i></p>', '<b class="gone">Benjamin</b><p id="text">At <i>ten</i></p>'],
  ['what comes first', '<p id="text">At ten</p>', '<b>Ben</b><i>wrote</i><p id="text">At ten</p>'],
  ['what comes last', '<p id="text">At ten</p>', '<p id="text">At ten</p><a href="#">More</a>'],
  ['what goes', '<b>Ben</b><i>wrote</i><p id="text">At ten</p>', '<b>Ben</b><p id="text">At ten</p>'],
  [
    'its own attributes',
    '<div id="text" hidden title="a"><p id="kept"></p></div>',
    '<div id="text" dir="rtl" title="b"><p id="kept"></p></div>',
  ],
  [
    'what lies around it',
    '<div class="a b"><p id="text">At ten</p></div>',
    '<div class="a c">Ben: <p id="text">At ten</p></div>',
  ],
  ['another kind in its place', '<p id="text"></p><b class="photo">1</b>', '<p id="text"></p><b class="clip">2</b>'],
])('%s changes, and all else stays as it is', (_what, before, after) => {
  const place = document.createElement('div');
  const keptOnes = () => [...place.querySelectorAll('[id]')];
  fill(place, before);
  const kept = keptOnes();
  // Goes there, back and there again. The first change has to parse the old markup, while later
  // ones start from the tree kept by the change before, so both paths are covered.
  for (const markup of [after, before, after]) {
    fill(place, markup);
    const expected = document.createElement('div');
    expected.innerHTML = markup;
    expect(place.isEqualNode(expected), place.innerHTML).toBe(true);
    // Compared by identity, since a redrawn copy would pass the equality check above.
    expect(keptOnes().every((one, index) => one === kept[index])).toBe(true);
  }
});

test('what others have put into it, changed or taken away outlives a change beside it', () => {
  const place = document.createElement('div');
  const drawing = (name: string) => `<b>${name}</b><ul class="rows"></ul><figure><img></figure>`;
  fill(place, drawing('Ben'));
  const rows = place.querySelector('ul') as HTMLElement;
  // Four changes that the markup knows nothing of: a row, a class, a missing picture and text
  // behind the end.
  rows.append('A row');
  rows.classList.add('rows--open');
  place.querySelector('img')?.remove();
  place.append('Behind');

  // Only the name differs between the two drawings, so the list and the figure are skipped, and
  // the picture stays away.
  fill(place, drawing('Benjamin'));
  expect(place.innerHTML).toBe('<b>Benjamin</b><ul class="rows rows--open">A row</ul><figure></figure>Behind');
  // Now the figure itself differs, and its picture is no longer there to be amended, so its
  // content is drawn afresh.
  fill(place, drawing('Ben').replace('<img>', '<img alt="">'));
  expect(place.querySelector('figure')?.innerHTML).toBe('<img alt="">');
});

test('a box that the user has pressed still shows what the markup says', () => {
  const place = document.createElement('div');
  const drawing = (state: string) => `<label><input type="checkbox"${state}></label>`;
  fill(place, drawing(''));
  // Two clicks leave the box unchecked as before, but from then on the browser ignores its checked
  // attribute. Setting the attribute would not be enough; the input has to be replaced.
  place.querySelector('input')?.click();
  place.querySelector('input')?.click();
  for (const state of [' checked', '']) {
    fill(place, drawing(state));
    expect(place.querySelector('input')?.checked).toBe(state !== '');
  }
});
