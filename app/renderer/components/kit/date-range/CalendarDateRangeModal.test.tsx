import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { MODAL_TYPE, ModalsStore } from '../modals';
import type { DateRangeOptions } from '.';

stageEachTest();
const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByRole('group', { name });
const MARCH = { minDate: new Date(2024, 1, 15), maxDate: new Date(2024, 2, 20) };

/** Resolves with the chosen days, or with "cancelled". */
const choosePeriod = (options?: DateRangeOptions) =>
  ModalsStore.getState()
    .openModal(MODAL_TYPE.CALENDAR_DATE_RANGE, options)
    .then(
      ({ startDate, endDate }) => [startDate, endDate].map((date) => date.toLocaleDateString('ru')),
      () => 'cancelled',
    );

async function typeDate(label: string, digits: string) {
  await page.getByText(label).click();
  await userEvent.keyboard(digits);
}

test('two typed dates are shown in the calendar and applied, one alone cannot be', async () => {
  const period = choosePeriod();
  await typeDate('Start date', '03032024');
  expect(button('Apply').element()).toBeDisabled();
  expect(button('March 3, 2024').element()).toHaveAttribute('aria-pressed', 'true');
  await typeDate('End date', '10032024');
  await button('Apply').click();
  expect(await period).toEqual(['03.03.2024', '10.03.2024']);
});

test('days pressed in either order make a range, a third press starts anew, and the limits hold', async () => {
  const period = choosePeriod({
    ...MARCH,
    initialStartDate: new Date(2024, 2, 1),
    initialEndDate: new Date(2024, 2, 2),
  });
  await button('March 12, 2024').click();
  expect(field('End date').element().textContent).toBe('DD.MM.YYYY');
  expect(button('March 21, 2024').element()).toBeDisabled();
  await button('Previous').click();
  expect(button('February 14, 2024').element()).toBeDisabled();
  await button('February 15, 2024').click();
  await button('Apply').click();
  expect(await period).toEqual(['15.02.2024', '12.03.2024']);
});

test('a double click on a day chooses that day alone, and none behind the month that it opens', async () => {
  const period = choosePeriod(MARCH);
  await button('March 5, 2024').dblClick();
  await button('Apply').click();
  expect(await period).toEqual(['05.03.2024', '05.03.2024']);

  void choosePeriod(MARCH);
  await page.getByRole('button', { name: 'March', exact: true }).first().click();
  await button('March').last().dblClick();
  expect(page.getByRole('button', { pressed: true }).elements()).toEqual([]);
  await button('Cancel').click();
});

test('Enter presses no day again that the mouse has pressed, and the arrows go on from there', async () => {
  const period = choosePeriod(MARCH);
  await button('March 5, 2024').click();
  await userEvent.keyboard('{Enter}');
  expect(field('End date').element().textContent).toBe('DD.MM.YYYY');
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Enter}');
  await button('Apply').click();
  expect(await period).toEqual(['05.03.2024', '07.03.2024']);
});

test('Enter applies a whole period that was typed, or picked with the mouse', async () => {
  const typed = choosePeriod();
  await typeDate('Start date', '03032024');
  await userEvent.keyboard('{Enter}');
  await typeDate('End date', '10032024');
  await userEvent.keyboard('{Enter}');
  expect(await typed).toEqual(['03.03.2024', '10.03.2024']);

  const picked = choosePeriod(MARCH);
  await button('March 5, 2024').click();
  await button('March 7, 2024').click();
  await userEvent.keyboard('{Enter}');
  expect(await picked).toEqual(['05.03.2024', '07.03.2024']);
});

test('an end before the start is refused until the start moves before it', async () => {
  const period = choosePeriod({ initialStartDate: new Date(2024, 2, 15) });
  await typeDate('End date', '10032024');
  expect(button('Apply').element()).toBeDisabled();
  await typeDate('Start date', '05');
  await button('Apply').click();
  expect(await period).toEqual(['05.03.2024', '10.03.2024']);
});

test.each([
  ['the days alone', '07', '18', ['07.03.2024', '18.03.2024']],
  ['a later period', '01022025', '03022025', ['01.02.2025', '03.02.2025']],
])('typed over a period, the start first: %s', async (_name, start, end, chosen) => {
  const period = choosePeriod({ initialStartDate: new Date(2024, 2, 15), initialEndDate: new Date(2024, 2, 20) });
  await typeDate('Start date', start);
  await typeDate('End date', end);
  await button('Apply').click();
  expect(await period).toEqual(chosen);
});

test('year, month and day can be picked by keyboard; Cancel rejects and forgets them', async () => {
  const period = choosePeriod({ initialStartDate: new Date(2024, 2, 15), initialEndDate: new Date(2024, 2, 20) });
  await button('2024').click();
  await button('2021').click();
  await userEvent.keyboard('{ArrowDown}{Enter}{ArrowDown}{ArrowRight}{Enter}');
  expect(field('Start date').element().textContent).toBe('09.06.2021');
  await button('Cancel').click();
  expect(await period).toBe('cancelled');

  void choosePeriod();
  await expect.element(field('Start date')).toHaveTextContent('DD.MM.YYYY');
});
