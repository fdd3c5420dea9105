import { expect, test } from 'vitest';
import { formatDate } from '#/base/dates';
import { clampDate, datePartChoices, rangeError, untilToday, withDatePart } from './date';

const at = (text: string) => new Date(text.replace(' ', 'T'));
const [YEAR, MONTH, DAY, HOUR] = [0, 1, 2, 3];

test('datePartChoices() offers only numbers within the limits and the length of the month', () => {
  const limits = { min: at('2027-03-18 09:00'), max: at('2028-02-10 12:00'), time: true };
  const offered = (date: string, part: number) => {
    const numbers = datePartChoices(at(date), part, limits);
    return [numbers[0], numbers.at(-1)];
  };
  expect(offered('2027-05-01 00:00', YEAR)).toEqual([2027, 2028]);
  expect(offered('2027-05-01 00:00', MONTH)).toEqual([3, 12]);
  expect(offered('2027-03-20 00:00', DAY)).toEqual([18, 31]);
  expect(offered('2027-04-20 00:00', DAY)).toEqual([1, 30]);
  expect(offered('2028-02-01 00:00', DAY)).toEqual([1, 10]);
  expect(offered('2028-02-10 08:00', HOUR)).toEqual([0, 12]);
});

test.each([
  [
    'if the user changes the month of 31 January to February, the last day of February is selected',
    '2027-01-31 08:30',
    MONTH,
    2,
    {},
    '2027-02-28 08:30',
  ],
  [
    'if the user changes the year of 29 February 2028 to 2027, 28 February 2027 is selected',
    '2028-02-29 08:30',
    YEAR,
    2027,
    {},
    '2027-02-28 08:30',
  ],
  [
    'if the user selects a date before the earliest possible date, the earliest possible date is selected',
    '2027-05-03 08:30',
    MONTH,
    3,
    { min: at('2027-03-18 09:00') },
    '2027-03-18 09:00',
  ],
  [
    'on the earliest possible day, all times of the day can be selected',
    '2027-05-18 08:30',
    MONTH,
    3,
    { min: at('2027-03-18 09:00') },
    '2027-03-18 08:30',
  ],
])('withDatePart(): %s', (_, date, part, number, limits, expected) => {
  expect(formatDate(withDatePart(at(date), part, number, limits), 'yyyy-MM-dd HH:mm')).toBe(expected);
});

test('clampDate() replaces a date outside the limits with the nearer limit', () => {
  const limits = { min: at('2027-03-18 09:00'), max: at('2027-03-20 09:00') };
  expect(clampDate(at('2020-01-01 00:00'), limits)).toEqual(limits.min);
  expect(clampDate(at('2030-01-01 00:00'), limits)).toEqual(limits.max);
});

test('rangeError() requires both dates or none, and compares them by day', () => {
  const [morning, evening] = [at('2027-03-18 08:00'), at('2027-03-18 20:00')];
  expect(rangeError({})).toBeUndefined();
  expect(rangeError({ start: evening, end: morning })).toBeUndefined();
  expect(rangeError({ start: morning })).toBe('请选择结束时间');
  expect(rangeError({ end: morning })).toBe('请选择开始时间');
  expect(rangeError(untilToday({ start: at('2020-03-18 08:00') }))).toBeUndefined();
  expect(rangeError(untilToday({ end: morning }))).toBe('请选择开始时间');
  expect(rangeError({ start: at('2027-03-19 00:00'), end: evening })).toBe('开始时间不能大于结束时间');
});
