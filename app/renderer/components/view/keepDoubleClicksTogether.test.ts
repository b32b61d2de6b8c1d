import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../testing';

const stage = stageEachTest();

const ONCE = ['mousedown', 'mouseup', 'click'];
const TWICE = [...ONCE, ...ONCE, 'dblclick'];
const row = (name: string) => `<li>${name}<button>Remove</button></li>`;
const rowOf = (button: Element) => button.closest('li') as Element;
const nothing = () => {};
const drawAnew = (element: Element) => element.replaceWith(element.cloneNode(true));

/** Lays out parts of one height, so that the next one comes under the mouse when one goes. */
function lay(markup: string, answer: (button: HTMLElement) => void): string[] {
  const felt: string[] = [];
  stage.page.innerHTML = `<style>#laid * { display: block; height: 40px; margin: 0 }</style><div id="laid">${markup}</div>`;
  for (const type of new Set(TWICE)) stage.page.addEventListener(type, () => felt.push(type));
  stage.page.addEventListener('click', ({ target }) => felt.length < 4 && answer(target as HTMLElement));
  return felt;
}

test.each<[string, string, (button: HTMLElement) => void, string[]]>([
  ['what stays as it was', '<button>Next photo</button>', nothing, TWICE],
  ['what is drawn anew', '<button>Next photo</button>', drawAnew, TWICE],
  ['its opposite by name', '<button>Join</button>', (button) => button.replaceChildren('Hang up'), ONCE],
  [
    'its opposite by state',
    '<button aria-expanded="false">Details</button>',
    (button) => button.setAttribute('aria-expanded', 'true'),
    ONCE,
  ],
  [
    'the same button at the next step',
    '<button data-step="1">Next</button>',
    (button) => button.setAttribute('data-step', '2'),
    ONCE,
  ],
  [
    'the end of a recording',
    '<button>Unmute</button>',
    (button) => {
      button.replaceChildren('Mute');
      button.toggleAttribute('data-always-acts');
    },
    TWICE,
  ],
  ['another control', '<button>More</button><button>Delete</button>', (button) => button.remove(), ONCE],
  [
    'another control that feels each press',
    '<button>March</button><button data-always-acts>4</button>',
    (button) => button.remove(),
    ONCE,
  ],
  ['a row drawn anew', row('Notes'), (button) => drawAnew(rowOf(button)), TWICE],
  ['the next row', row('Notes') + row('Plan'), (button) => rowOf(button).remove(), ONCE],
  ['the next row of the same name', row('Notes') + row('Notes'), (button) => rowOf(button).remove(), ONCE],
  [
    'a row that has taken its place',
    row('Notes') + row('Plan'),
    (button) => rowOf(button).parentElement?.append(rowOf(button)),
    ONCE,
  ],
  [
    'a row whose text has changed',
    '<li><p>3 new</p><button>Open</button></li>',
    (button) => button.previousElementSibling?.replaceChildren('Read'),
    TWICE,
  ],
  [
    'a question like the last one',
    '<div role="dialog"><button>Yes</button></div>',
    (button) => drawAnew(button.parentElement as Element),
    ONCE,
  ],
])('the second half of a double click: %s', async (_case, markup, answer, expected) => {
  const felt = lay(markup, answer);
  await page.getByRole('button').first().dblClick();
  expect(felt).toEqual(expected);
});

test('a row is ticked by a double click on its text, and a word of a text selected', async () => {
  const felt = lay('<li><p>Notes</p><input type="checkbox"></li>', (text) => {
    (text.nextElementSibling as HTMLInputElement).checked = true;
  });
  await page.getByText('Notes').dblClick();
  expect(felt).toEqual(ONCE);

  lay('<li><p>Notes</p></li>', (text) => drawAnew(rowOf(text)));
  await page.getByText('Notes').dblClick();
  expect(String(getSelection())).toBe('Notes');
});

test('code may press what the mouse has not', async () => {
  const felt = lay('<button>More</button><button>Delete</button>', (button) => button.remove());
  await page.getByText('More').dblClick();
  (page.getByText('Delete').element() as HTMLElement).click();
  expect(felt).toEqual([...ONCE, 'click']);
});
