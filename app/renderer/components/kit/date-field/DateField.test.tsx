/*
 * Types into a real date field and compares the text it shows with the reports it sends. Most of
 * the behaviour sits in one table of keys, props, final text and reports.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { DateField, type DateFieldProps, VALIDATION_RESULT } from '.';

const stage = stageEachTest();
const { INVALID_DATE, MIN, MAX } = VALIDATION_RESULT;
const filled = { defaultValue: new Date(2024, 2, 15) };

async function showField(props: DateFieldProps) {
  const reports: unknown[] = [];
  // A report is either a date or, when there is none, the reason. The fixed Russian format keeps
  // the expected text independent of the order of the parts.
  const onChange: DateFieldProps['onChange'] = (date, { validationResult }) =>
    reports.push(date?.toLocaleDateString('ru') ?? validationResult);
  stage.render(<DateField labelText="Date" onChange={onChange} {...props} />);
  // Pressing the label puts the focus on the first part, where the typed keys begin.
  await page.getByText('Date').click();
  return reports;
}

// In "4152024" the 4 cannot begin a two-digit day, so it becomes 04 and the focus moves on; 15 is
// then held to month 12. A 31st of April becomes the 30th. Retyping the year as 1999 passes
// through 1, 19 and 199, which give a single MIN report. Stepping down from day 1 wraps to 31, and
// an empty year starts from its maximum.
test.each<[string, DateFieldProps, string, unknown[]]>([
  ['15032024', {}, '15.03.2024', ['15.03.2024']],
  ['31042024', {}, '30.04.2024', ['30.04.2024']],
  ['29022024', {}, '29.02.2024', ['29.02.2024']],
  ['29022023', {}, '28.02.2023', ['28.02.2023']],
  ['4152024', {}, '04.12.2024', ['04.12.2024']],
  ['007', {}, '07.ММ.ГГГГ', []],
  ['01012030', { maxDate: new Date(2030, 5, 1) }, '01.01.2030', ['01.01.2030']],
  ['02062030', { maxDate: new Date(2030, 5, 1) }, '02.06.2030', []],
  ['01012030', { maxDate: new Date(2026, 11, 31) }, '01.01.2030', []],
  ['01.01.2024', { maxDate: new Date(2026, 11, 31) }, '01.01.2024', ['01.01.2024']],
  ['1/2/2024', { dateParts: ['month', 'day', 'year'] }, '01.02.2024', ['02.01.2024']],
  ['03152024', { dateParts: ['month', 'day', 'year'] }, '03.15.2024', ['15.03.2024']],
  ['05', filled, '05.03.2024', [INVALID_DATE, '05.03.2024']],
  ['{ArrowRight}{ArrowRight}1999', filled, '15.03.1999', [MIN, '15.03.1999']],
  ['{ArrowRight}{ArrowRight}2030', { ...filled, maxDate: new Date(2026, 11, 31) }, '15.03.2030', [MIN]],
  ['{ArrowUp}', { ...filled, maxDate: filled.defaultValue }, '16.03.2024', [MAX]],
  ['{ArrowRight}{Backspace}', filled, 'ДД.ММ.ГГГГ', [INVALID_DATE]],
  ['{ArrowUp}{ArrowDown}{ArrowRight}{ArrowRight}{ArrowDown}', {}, '31.ММ.2100', []],
  ['1{ArrowUp}{Backspace}', { ...filled, readOnly: true }, '15.03.2024', []],
])('typing %s with %j shows %s and reports %j', async (keys, props, shown, reported) => {
  const reports = await showField(props);
  await userEvent.keyboard(keys);
  // The text joins parts, placeholders and separators.
  expect(page.getByRole('group', { name: 'Date' }).element().textContent).toBe(shown);
  expect(reports).toEqual(reported);
});

test('a given date outside the limits is shown as an error and left alone', async () => {
  const reports = await showField({ value: new Date(1800, 0, 2) });
  expect(page.getByRole('spinbutton', { name: 'Year' }).element()).toHaveAttribute('aria-invalid', 'true');
  expect([page.getByRole('group').element().textContent, reports]).toEqual(['02.01.1800', []]);
});

test('the focus is reported for the field as a whole', async () => {
  const heard: string[] = [];
  await showField({ onFocus: () => heard.push('focus'), onBlur: () => heard.push('blur') });
  // Tab reaches the month and the first arrow the year; the second arrow has nowhere to go. None
  // of these moves may be reported.
  await userEvent.keyboard('{Tab}{ArrowRight}{ArrowRight}');
  (page.getByRole('spinbutton', { name: 'Year' }).element() as HTMLElement).blur();
  expect(heard).toEqual(['focus', 'blur']);
});
