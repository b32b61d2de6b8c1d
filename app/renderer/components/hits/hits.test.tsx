import { page, userEvent } from '@vitest/browser/context';
import { describe, expect, test } from 'vitest';
import { stageEachTest } from '../../testing';
import { SearchComponent, SearchInputModel } from '../controls/search';
import { SearchField } from '../kit/inputs';
import { Hits } from '.';

const stage = stageEachTest();

interface Search {
  hits: Hits;
  onSearch(text: string): void;
}

const BOXES = {
  "the lists' box"({ hits, onSearch }: Search) {
    const model = new SearchInputModel({ onSearch, onCancel: () => onSearch(''), hits });
    stage.show(new SearchComponent({ model }));
  },
  "the kit's field"({ hits, onSearch }: Search) {
    stage.render(<SearchField hits={hits} onChange={onSearch} />);
  },
};

/** What is typed, or what the list has found for a text by then. */
type Step = string | Record<string, string[]>;

const ANNA = { anna: ['Anna', 'Hannah', 'Joanna'] };
const ERASE = '{Backspace}{Backspace}{Backspace}{Backspace}';

describe.each(Object.entries(BOXES))('Enter in %s', (_name, show) => {
  test.each<[string, Step[], string[]]>([
    ['picks the first hit', ['anna', ANNA, '{Enter}'], ['Anna']],
    [
      'picks where the arrows have led',
      ['anna', ANNA, '{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}{Enter}'],
      ['Hannah'],
    ],
    ['waits for the answer', ['anna{Enter}{Enter}', ANNA, ANNA], ['Anna']],
    ['passes over hits of an earlier text', ['anna', ANNA, `${ERASE}vera{Enter}`, ANNA, { vera: ['Vera'] }], ['Vera']],
    ['waits behind the arrows, which wait, too', ['anna{ArrowDown}{ArrowDown}{Enter}', ANNA], ['Joanna']],
    ['is called off by another text', ['anna{Enter}{Backspace}b', ANNA, { annb: ['Annbel'] }], []],
    [
      'is called off by typing on behind an arrow',
      ['anna{ArrowDown}b{Enter}', ANNA, { annab: ['Annabel'] }],
      ['Annabel'],
    ],
    [
      'goes before the next names, however early they are typed',
      ['anna{Enter}vera{Enter}ben{Enter}', ANNA, { vera: ['Vera'] }, { ben: ['Ben'] }],
      ['Anna', 'Vera', 'Ben'],
    ],
    [
      'leaves the next text in the box when it finds nobody',
      ['anna{Enter}bel', { anna: [] }, '{Enter}', { annabel: ['Annabel'] }],
      ['Annabel'],
    ],
    ['is called off by leaving', ['anna{Enter}{Shift>}{Tab}{/Shift}', ANNA], []],
    ['does nothing without a hit, nor later', ['anna{Enter}', { anna: [] }, ANNA], []],
    ['does nothing in an emptied box', ['anna', ANNA, `${ERASE}{Enter}`], []],
    ['lets the next name be typed at once', ['anna{Enter}', ANNA, 'vera{Enter}', { vera: ['Vera'] }], ['Anna', 'Vera']],
  ])('%s', async (_case, steps, expected) => {
    const [picked, asked, heard] = [[] as unknown[], [] as string[], [] as string[]];
    let marked: unknown;
    const hits = new Hits({
      mark(hit, isMarked) {
        marked = isMarked ? hit : undefined;
      },
      pick(hit) {
        expect(hit).toBe(marked);
        picked.push(hit);
      },
    });
    stage.page.innerHTML = '<button>Elsewhere</button>';
    stage.page.addEventListener('keydown', ({ key }) => heard.push(key));
    show({ hits, onSearch: (text) => asked.push(text) });
    await page.getByRole('searchbox').click();
    for (const step of steps) {
      if (typeof step === 'string') await userEvent.keyboard(step);
      else for (const [text, found] of Object.entries(step)) hits.show(text, found);
      // Nobody waits for the end of a pause who has pressed Enter.
      if (typeof step === 'string' && /^\w+\{Enter\}$/.test(step)) expect(step).toContain(asked.at(-1));
    }
    expect(picked).toEqual(expected);
    expect(heard).not.toContain('Enter');
  });
});

test('Enter waits for the next page when the first one holds nobody who may be picked', async () => {
  const picked: unknown[] = [];
  const hits = new Hits({ mark() {}, pick: (hit) => picked.push(hit) });
  stage.render(<SearchField hits={hits} />);
  await page.getByRole('searchbox').click();
  await userEvent.keyboard('anna{Enter}');
  hits.show('anna', [], false);
  hits.show('anna', ['Anna'], false);
  expect(picked).toEqual(['Anna']);
});

test('of an answer of which a part has failed, keys pick only what an arrow has led to since', async () => {
  const picked: unknown[] = [];
  const hits = new Hits({ mark() {}, pick: (hit) => picked.push(hit) });
  stage.render(<SearchField hits={hits} />);
  await page.getByRole('searchbox').click();
  await userEvent.keyboard('anna{ArrowDown}{Enter}');
  hits.showPart('anna', ['Joanna', 'Hannah']);
  await userEvent.keyboard('{Enter}');
  expect(picked).toEqual([]);
  await userEvent.keyboard('{ArrowDown}{Enter}');
  expect(picked).toEqual(['Joanna']);
});

/** As the header's box and the chats that it finds: whoever picks one writes on in there. */
test.each<[string, Step[], string[], string]>([
  ['an arrow', ['anna{ArrowDown}', ANNA], ['entered Anna'], ''],
  ['an arrow before anything is typed', ['{ArrowDown}'], ['entered'], ''],
  ['an arrow and Enter', ['anna{ArrowDown}{Enter}See ', ANNA, 'you'], ['picked Anna'], 'See you'],
  ['two arrows and Enter', ['anna{ArrowDown}{ArrowDown}{Enter}', ANNA, 'See you'], ['picked Hannah'], 'See you'],
  ['Enter', ['anna{Enter}See{Enter}', ANNA, ' you'], ['picked Anna'], 'See you'],
])('%s before the answer leads to the hit, and the next words are for that', async (_case, steps, expected, text) => {
  const did: string[] = [];
  stage.page.innerHTML = '<div contenteditable="true" data-message-field id="message"></div>';
  const message = document.getElementById('message') as HTMLElement;
  message.style.whiteSpace = 'pre-wrap';
  const hits = new Hits<string>({
    mark() {},
    enter: (hit = '') => did.push(`entered ${hit}`.trim()),
    pick(hit) {
      did.push(`picked ${hit}`);
      message.focus();
    },
  });
  stage.render(<SearchField hits={hits} />);
  await page.getByRole('searchbox').click();
  for (const step of steps) {
    if (typeof step === 'string') await userEvent.keyboard(step);
    else for (const [asked, found] of Object.entries(step)) hits.show(asked, found);
  }
  expect([did, message.textContent]).toEqual([expected, text]);
  if (text) expect(page.getByRole('searchbox').element()).toHaveValue('anna');
});

test('where the hit leads to nothing that can be written in, the next words stand in the box, and go on there', async () => {
  const hits = new Hits({ mark() {}, pick: () => (document.activeElement as HTMLElement).blur() });
  stage.render(<SearchField hits={hits} />);
  await page.getByRole('searchbox').click();
  await userEvent.keyboard('anna{Enter}ver');
  hits.show('anna', ['Anna']);
  await userEvent.keyboard('a');
  await expect.element(page.getByRole('searchbox')).toHaveValue('vera');
});

test('an arrow behind a text that is too short to be searched for leads into no list', async () => {
  const did: string[] = [];
  const hits = new Hits({ mark() {}, pick() {}, enter: () => did.push('entered') });
  const model = new SearchInputModel({ hits, onSearch() {}, onCancel() {} });
  stage.show(new SearchComponent({ model }));
  await page.getByRole('searchbox').click();
  await userEvent.keyboard('an{ArrowDown}');
  expect(did).toEqual([]);
});
