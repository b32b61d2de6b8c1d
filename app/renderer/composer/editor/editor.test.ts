/*
 * Drives the composer's field in a real browser and compares the markup left in it, the entities
 * read from that markup, or the messages sent. Keys go through the real keyboard path, engine
 * commands through CDP make compositions and inserted text, and hand-made events cover what a key
 * press cannot give, such as a foreign layout. Character positions count in the field's text, not
 * in its markup. Many checks cut the end with `trimEnd`, because a line break may stand there only
 * to hold the last line open.
 */
import { cdp, page, userEvent } from '@vitest/browser/context';
import { expect, test, vi } from 'vitest';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import {
  button,
  canSend,
  composerEachTest,
  field,
  keys,
  menuItem,
  pasteText,
  selectText,
} from '../testing/composerStage';
import { readMarkup } from './WrittenText';

const stage = composerEachTest();
const engine = () => cdp() as unknown as { send(method: string, values: object): Promise<unknown> };

function openMenu(at: Element = field()): void {
  at.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }));
}

async function chooseFormat(name: string, at?: Element): Promise<void> {
  openMenu(at);
  await menuItem('Formatting').hover();
  await menuItem(name).click();
}

/**
 * The query covers the whole document, so entries of the menu and of its open submenu come in one
 * list. Escape closes the menu again before the caller goes on.
 */
async function disabledEntries(): Promise<string[]> {
  openMenu();
  await menuItem('Formatting').hover();
  const names = [...document.querySelectorAll('[role="menuitem"][aria-disabled]')].map((item) => item.textContent);
  await keys('{Escape}');
  return names.map((name) => name?.trim() ?? '');
}

// Each entity is given as type, offset and length. In the first case the text is three blanks,
// `ab` and two blanks. Bold covers the third blank and `a`; trimming moves it to offset 0 with
// length 1, and the underlined blank vanishes. In the last case the address begins behind `a` and
// the line break, at 2, and two entities share the stretch from 8 to 10.
test.each([
  ['blanks around the text', '  <b> a</b>b <u> </u>', 'ab', [[8, 0, 1]]],
  [
    'a format inside a longer one of its kind',
    '<b>a<b>b</b><em>c</em></b><s></s>',
    'abc',
    [
      [8, 0, 3],
      [9, 2, 1],
    ],
  ],
  [
    'lines, an address and a tag',
    'a\nb.com <u>#c</u>',
    'a\nb.com #c',
    [
      [3, 2, 5],
      [10, 8, 2],
      [2, 8, 2],
    ],
  ],
])('reads %s', (_name, markup, message, entities) => {
  // The room goes into mentions only, and none of these texts has one.
  const text = readMarkup(markup, '3-r');
  expect([text.message, text.entities.map(({ type, offset, length }) => [type, offset, length])]).toEqual([
    message,
    entities,
  ]);
});

test("the engine's own shortcuts, lines and leftovers give only our markup", async () => {
  // Enter with Shift, Alt or Ctrl writes a line and does not send. The `x` that is taken back at
  // once must leave no element behind.
  await keys('one{Shift>}{Enter}{/Shift}{Alt>}{Enter}{/Alt}two{Control>}{Enter}{/Control}x{Backspace}three');
  expect(field().innerHTML.trimEnd()).toBe('one\n\ntwo\nthree');
  // `one` and two line breaks fill 0 to 5, so this selects `two`.
  selectText(5, 8);
  // Italic and bold go on, then the second bold key takes bold off again, so `em` alone remains.
  await keys('{Control>}ib{/Control}');
  await keys('{Control>}b{/Control}');
  expect(field().innerHTML.trimEnd()).toBe('one\n\n<em>two</em>\nthree');

  // The engine carries the look of deleted letters over to the next ones.
  await keys('{Backspace}2!');
  // Passes whether the new letters keep the `em` or lose it; what may not appear is any other
  // element.
  expect(field().querySelector(':not(em)')).toBeNull();
  expect(field().textContent?.trimEnd()).toBe('one\n\n2!\nthree');

  // The emptied field must have no filler in it at all, or it would not count as empty for
  // sending.
  await keys('{Control>}a{/Control}{Delete}');
  expect([field().innerHTML, canSend()]).toEqual(['', false]);
  // Text with a line break arrives as one insertion, which the field takes over from the engine;
  // `\r\n` must end up as a single `\n`.
  await engine().send('Input.insertText', { text: 'a\r\nb' });
  expect(field().innerHTML).toBe('a\nb');
  expect(stage.sent()).toEqual([]);
});

const [BOLD, ITALIC] = ['{Control>}b{/Control}', '{Control>}i{/Control}'];
const ALL = '{Control>}a{/Control}';

// Each row gives the keys and the markup they must leave. In the second, bold is switched off at
// position 4, behind `word`; the letters written from there on are then lifted out of the `<b>`.
test.each([
  ['a key switches a format on and off for what comes next', `a ${BOLD}b${BOLD} c`, 'a <b>b</b> c'],
  ['a key ends the format of the last word', `word${ALL}${BOLD}{End}${BOLD} and`, '<b>word</b> and'],
  ['a key ends one of two formats', `${BOLD}${ITALIC}a${BOLD}b`, '<b><em>a</em></b><em>b</em>'],
  ['a format ends in the middle of a word', `${BOLD}ab{ArrowLeft}${BOLD}c`, '<b>a</b>c<b>b</b>'],
  ['a format that is switched twice stays', `${BOLD}a${BOLD}${BOLD}b`, '<b>ab</b>'],
  ['a switched format is forgotten where the caret has left', `ab${BOLD}{ArrowLeft}{ArrowRight}c`, 'abc'],
  ['a switched format goes on in the next line', `a${BOLD}{Shift>}{Enter}{/Shift}b`, 'a<b>\nb</b>'],
  ['an emptied field is plain', `bold${ALL}${BOLD}${ALL}{Delete}x`, 'x'],
  ['a field emptied letter by letter is plain', `ab${ALL}${BOLD}{End}{Backspace}{Backspace}x`, 'x'],
  ['the field is plain after a send', `bold${ALL}${BOLD}{Enter}x`, 'x'],
  ['undo takes back what was typed since the switch', `a${BOLD}b{Control>}z{/Control}`, 'a'],
])('%s', async (_claim, typed, markup) => {
  await keys(typed);
  expect(field().innerHTML.trimEnd()).toBe(markup);
});

test('a switched format is worn by composed words and by an emoji too', async () => {
  await keys(`a${BOLD}`);
  // While the composition runs, nothing touches the markup. The switched bold is put on only when
  // the second command commits the words.
  await engine().send('Input.imeSetComposition', { text: 'に', selectionStart: 1, selectionEnd: 1 });
  await engine().send('Input.insertText', { text: '日本' });
  // Switches bold off at position 3, so the emoji must land behind the `<b>`.
  await keys(BOLD);
  stage.composer.sendEmoji('🙂');
  expect(field().innerHTML).toBe('a<b>日本</b>🙂');
});

test.each([
  ['a key', ', and on'],
  ['a new line', '{Shift>}{Enter}{/Shift}on'],
])('what %s writes behind an address stands beside its link', async (_name, typed) => {
  await keys('see example.com');
  selectText(0, 3);
  // Bold on and off again leaves no format, but now the address stands in a link, as the next
  // check makes sure.
  await keys(`${BOLD}${BOLD}`);
  expect(field().querySelector('a')?.textContent).toBe('example.com');
  await keys(`{End}${typed}`);
  expect(field().querySelector('a')?.textContent).toBe('example.com');
});

test('undo goes back word by word and redo returns, on a Russian layout too', async () => {
  // A Cyrillic `key` is no printable ASCII character, so the shortcut has to be found by `code`.
  const press = (key: string, code: string) =>
    field().dispatchEvent(new KeyboardEvent('keydown', { key, code, ctrlKey: true, cancelable: true }));
  await keys('one two{Control>}z{/Control}');
  expect(field().innerHTML).toBe('one');
  press('я', 'KeyZ');
  // One undo more than there are steps: it must neither fail nor cost a redo, since two redos
  // bring back the whole text.
  press('я', 'KeyZ');
  expect([field().innerHTML, canSend()]).toEqual(['', false]);
  press('н', 'KeyY');
  await keys('{Control>}y{/Control}!');
  expect(field().innerHTML).toBe('one two!');
});

test('the Enter that ends a composition sends nothing, and the next one sends the composed text', async () => {
  await engine().send('Input.imeSetComposition', { text: 'にほ', selectionStart: 2, selectionEnd: 2 });
  const event = new KeyboardEvent('keydown', { key: 'Enter', isComposing: true, cancelable: true });
  // `true` means that nobody prevented the default: the key still belongs to the composition.
  expect(field().dispatchEvent(event)).toBe(true);
  await engine().send('Input.insertText', { text: '日本' });
  expect(stage.sent()).toEqual([]);
  await keys('{Enter}');
  expect(stage.sent()).toMatchObject([{ message: '日本' }]);
});

test('an Enter that is still held when the field gets the focus sends nothing', async () => {
  await keys('Half a dra');
  const event = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, cancelable: true });
  // `false` means that the default was prevented, so the engine adds no line either. The text
  // beside it shows up when the check fails.
  expect(field().dispatchEvent(event), 'left to the engine').toBe(false);
  expect([stage.sent(), field().textContent]).toEqual([[], 'Half a dra']);
});

test('the menu offers what fits the selection, formats it and takes formats out of its middle', async () => {
  const formats = ['Bold', 'Italic', 'Underline', 'Strikethrough', 'Without formatting'];
  expect(await disabledEntries()).toEqual(['Undo', 'Redo', 'Cut', 'Copy', ...formats]);
  // Typed angle brackets are plain characters and must come out escaped, never as an element.
  await userEvent.fill(field(), '<i> and more');
  selectText(0, 7);
  await chooseFormat('Bold');
  // Bold is disabled because all of the selection has it already, and there is nothing to redo.
  expect(await disabledEntries()).toEqual(['Redo', 'Bold']);

  // Taking 3 to 5 out of the bold stretch from 0 to 7 leaves two pieces, 0 to 3 and 5 to 7.
  selectText(3, 5);
  await chooseFormat('Without formatting');
  expect(field().innerHTML).toBe('<b>&lt;i&gt;</b> a<b>nd</b> more');
  await keys('{Control>}a{/Control}');
  await chooseFormat('Without formatting');
  expect(field().innerHTML).toBe('&lt;i&gt; and more');

  selectText(0, 4);
  openMenu();
  await menuItem('Cut').click();
  expect(field().innerHTML).toBe('and more');
});

test('a link takes only an address that may be opened, is copied with it, and can be changed and removed', async () => {
  const address = page.getByRole('textbox', { name: 'Link', exact: true });
  const link = () => field().querySelector('a') as HTMLAnchorElement;
  await keys('see here');
  selectText(4, 8);
  await chooseFormat('Add link');
  // Each of these must bring up the hint and leave the input open for the next try.
  for (const bad of ['', 'javascript:alert(1)', 'file:///etc/passwd', 'two words']) {
    await address.fill(bad);
    await keys('{Enter}');
    await expect.element(page.getByText('Enter an address such as example.org')).toBeVisible();
  }
  // The missing scheme is added and the host put in lower case, while the path keeps its capital
  // `A`.
  await address.fill('Example.org/A');
  await keys('{Enter}');
  await keys('!{Control>}a{/Control}');
  // A made-up event carries its own clipboard data, so the test can read what the copy handler put
  // there.
  const clipboardData = new DataTransfer();
  field().dispatchEvent(new ClipboardEvent('copy', { clipboardData }));
  expect(clipboardData.getData('text/plain')).toBe('see here ( http://example.org/A )!');

  await chooseFormat('Edit link', link());
  await address.fill('https://example.com');
  await button('Save').click();
  expect(readMarkup(field().innerHTML, '').entities).toEqual([
    { type: 12, offset: 4, length: 4, url: 'https://example.com/' },
  ]);
  await chooseFormat('Delete link', link());
  await button('Remove').click();
  expect(field().innerHTML).toBe('see here!');

  // With this server version the menu still offers bold, but no links.
  runServerVersion('1.10.2');
  openMenu();
  await menuItem('Formatting').hover();
  expect([menuItem('Bold').query(), menuItem('Add link').query()]).toEqual([expect.anything(), null]);
});

test('a paste brings plain text only, however long, and is one step of undo', async () => {
  // The HTML flavour is ignored. The plain one loses its outer blanks, and its tags stay visible
  // as text.
  pasteText(' a\r\n<b>b</b> ', '<b onclick="x()">b</b><script>x()</script>');
  expect(field().innerHTML).toBe('a\n&lt;b&gt;b&lt;/b&gt;');
  // 16 characters 6250 times make 100,000, yet the field may not grow with them.
  pasteText('lorem ipsum.org '.repeat(6250));
  expect(field().offsetHeight).toBeLessThan(230);
  await keys('{Control>}z{/Control}');
  expect(field().textContent).toBe('a\n<b>b</b>');
});

test('an emoji replaces a selection in the field, and none outside it; the next one stands behind it', async () => {
  await keys('abc');
  selectText(1, 2);
  stage.composer.sendEmoji('🙂');
  stage.composer.sendEmoji('🎉');
  const message = stage.page.appendChild(Object.assign(document.createElement('p'), { textContent: 'Hello' }));
  // The selection now lies outside the field, so the last emoji must go to the field's end and
  // leave `Hello` alone.
  getSelection()?.selectAllChildren(message);
  stage.composer.sendEmoji('👍');
  expect([field().innerHTML, message.textContent]).toEqual(['a🙂🎉c👍', 'Hello']);
});

// Without a step saved just before the wipe, undo would go back to the last blank and bring only
// `two`.
test.each(['x', '{Delete}'])('undo brings back all of a selection that was wiped out by %s', async (key) => {
  await keys(`two words{Control>}a{/Control}${key}{Control>}z{/Control}`);
  expect(field().textContent).toBe('two words');
});

test('text from a slow clipboard arrives, and leaves the keyboard to who has gone on elsewhere', async () => {
  let answer: (text: string) => void = () => {};
  // The promise is built here, so `answer` is already the real resolver when the menu reads the
  // clipboard.
  vi.spyOn(navigator.clipboard, 'readText').mockReturnValue(new Promise((resolve) => (answer = resolve)));
  openMenu();
  await menuItem('Paste').click();
  const search = stage.page.appendChild(document.createElement('input'));
  // Moves the focus while the clipboard is still silent; the late text must reach the field
  // without pulling the focus back.
  search.focus();
  answer('See you');
  await expect.poll(() => field().textContent).toBe('See you');
  await keys('clara');
  expect(search.value).toBe('clara');
});

// Both texts have 90,000 characters, far above the limit for easing. The first offers no blank to
// break at, the second needs another font for its letters.
test.each([
  ['without blanks', 'AV'.repeat(45_000)],
  ['in another script', 'خط '.repeat(30_000)],
])('a long text %s is pasted and goes on without a wait', async (_name, text) => {
  const start = performance.now();
  pasteText(text);
  await keys('!');
  // Lets the engine reach its next frame, so that work blocking it counts in the time.
  await new Promise(requestAnimationFrame);
  expect(field().textContent).toBe(`${text.trim()}!`);
  // Else 8 to 40 s.
  expect(performance.now() - start).toBeLessThan(4000);
});
