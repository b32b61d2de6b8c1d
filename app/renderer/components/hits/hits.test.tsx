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
    ['is called off by typing on', ['anna{Enter}b', ANNA, { annab: ['Annabel'] }], []],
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
