import { useState } from 'preact/hooks';
import { formatDate, nowInChina } from '#/base/dates';
import { t } from '#/base/i18n';
import { Button } from '../basic/button';
import { Footer } from '../basic/layout';
import type { Close } from '../basic/popup';
import { toast } from '../basic/screen';
import css from './date.module.css';
import { showModal } from './dialog';
import { Picker, Wheels } from './picker';
import { Wheel } from './wheel';

interface Limits {
  readonly min?: Date;
  readonly max?: Date;
  /**
   * Whether the user also picks the hour and the minute. By default the user picks only a day, and the time of day in
   * `min` and `max` is ignored.
   */
  readonly time?: boolean;
}

interface DateQuestion extends Limits {
  readonly title?: string;
  /**
   * The date at which the wheels start, by default now. If it is outside the limits, they start at the nearer limit.
   */
  readonly value?: Date;
}

/** Lets the user pick a date. Resolves with undefined if the user closes the sheet. */
export function askDate({ title, value = nowInChina(), ...limits }: DateQuestion = {}): Promise<
  Date | undefined
> {
  return showModal<Date>(
    'sheet',
    (close) => <DatePicker title={title} first={clampDate(value, limits)} limits={limits} close={close} />,
    { label: title ?? t('请选择日期') },
  );
}

interface DatePickerProps {
  readonly title?: string;
  readonly first: Date;
  readonly limits: Limits;
  readonly close: Close<Date>;
}

function DatePicker({ title, first, limits, close }: DatePickerProps) {
  const [date, setDate] = useState(first);
  return (
    <Picker title={title} onClose={() => close()} onOk={() => close(date)}>
      <DateWheels date={date} onTurn={setDate} limits={limits} />
    </Picker>
  );
}

/** The parts of a date, the largest first: how to read each part, its range, and the unit after the number. */
const PARTS = [
  { of: (date: Date) => date.getFullYear(), from: 1900, to: 2100, unit: '年' },
  { of: (date: Date) => date.getMonth() + 1, from: 1, to: 12, unit: '月' },
  { of: (date: Date) => date.getDate(), from: 1, to: 31, unit: '日' },
  { of: (date: Date) => date.getHours(), from: 0, to: 23, unit: '时' },
  { of: (date: Date) => date.getMinutes(), from: 0, to: 59, unit: '分' },
] as const;

interface DateWheelsProps {
  readonly date: Date;
  readonly onTurn: (date: Date) => void;
  readonly limits?: Limits;
}

function DateWheels({ date, onTurn, limits = {} }: DateWheelsProps) {
  return (
    <Wheels>
      {PARTS.slice(0, limits.time ? 5 : 3).map(({ unit }, part) => {
        const numbers = datePartChoices(date, part, limits);
        return (
          <Wheel
            key={unit}
            items={numbers.map((number) => number + t(unit))}
            at={numbers.indexOf(PARTS[part]!.of(date))}
            onTurn={(at) => onTurn(withDatePart(date, part, numbers[at]!, limits))}
            label={t(unit)}
          />
        );
      })}
    </Wheels>
  );
}

/**
 * Returns the numbers on the wheel for one part of the date, such as 1 to 30 for the days of April. Numbers that are
 * outside the limits are left out.
 */
export function datePartChoices(date: Date, part: number, { min, max }: Limits): readonly number[] {
  const { from, to, of } = PARTS[part]!;
  const atEdge = (edge?: Date) =>
    edge && PARTS.slice(0, part).every((larger) => larger.of(edge) === larger.of(date));
  const first = atEdge(min) ? of(min!) : from;
  const days = new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate();
  const last = atEdge(max) ? of(max!) : part === 2 ? days : to;
  return Array.from({ length: last - first + 1 }, (_, i) => first + i);
}

/**
 * Returns the date with one part changed, within the limits. If the new month is too short, the day becomes its last
 * day.
 */
export function withDatePart(date: Date, part: number, number: number, limits: Limits): Date {
  const parts = PARTS.map(({ of }) => of(date));
  parts[part] = number;
  const [year, month, day, hour, minute] = parts as [number, number, number, number, number];
  const last = new Date(year, month, 0).getDate();
  const next = new Date(date);
  next.setFullYear(year, month - 1, Math.min(day, last));
  next.setHours(hour, minute);
  return clampDate(next, limits);
}

/** Returns the date, or the nearer limit if the date is outside the limits. */
export function clampDate(date: Date, { min, max, time }: Limits): Date {
  const measure = time ? Number : dayOf;
  if (min && measure(date) < measure(min)) return min;
  if (max && measure(date) > measure(max)) return max;
  return date;
}

/** Returns a number by which dates can be compared without their time. */
const dayOf = (date: Date) => date.getFullYear() * 10000 + date.getMonth() * 100 + date.getDate();

/**
 * A range of dates that filters a list. While the user edits the range, one date may be missing. After that, the range
 * has both dates, or none if the list isn't filtered by date.
 */
export interface DateRange {
  readonly start?: Date;
  readonly end?: Date;
}

/**
 * Lets the user pick a first and a last day. Resolves with an empty range if the user clears it, and with undefined if
 * the user closes the sheet.
 */
export function askDateRange(range: DateRange = {}): Promise<DateRange | undefined> {
  return showModal<DateRange>('sheet', (close) => <DateRangePicker first={range} close={close} />, {
    label: t('选择日期范围'),
  });
}

const SIDES = { start: '开始时间', end: '结束时间' } as const;
type Side = keyof typeof SIDES;

function DateRangePicker({ first, close }: { readonly first: DateRange; readonly close: Close<DateRange> }) {
  const [range, setRange] = useState(first);
  const [side, setSide] = useState<Side>();
  const [now] = useState(nowInChina);
  const shown = side ?? 'start';

  const choose = (other: Side) => {
    setSide(other);
    setRange({ ...range, [other]: range[other] ?? nowInChina() });
  };
  const confirm = () => {
    const wrong = rangeError(range);
    if (wrong) toast(wrong);
    else close(range);
  };
  return (
    <Picker title={t('选择日期范围')} onClose={() => close()}>
      <div class={css.sides}>
        {(['start', 'end'] as const).map((each) => (
          <button key={each} type="button" aria-pressed={each === side} onClick={() => choose(each)}>
            {t(SIDES[each])}
            <span>{range[each] ? formatDate(range[each]) : t('请选择')}</span>
          </button>
        ))}
      </div>
      <DateWheels
        key={shown}
        date={range[shown] ?? now}
        onTurn={(date) => {
          setSide(shown);
          setRange({ ...range, [shown]: date });
        }}
      />
      <Footer>
        <Button variant="plain" wide onTap={() => setRange({})}>
          {t('重置')}
        </Button>
        <Button wide onTap={confirm}>
          {t('确定')}
        </Button>
      </Footer>
    </Picker>
  );
}

/** If a range has only a start, sets its end to now. */
export const untilToday = ({ start, end }: DateRange): DateRange => ({
  start,
  end: start && !end ? nowInChina() : end,
});

/**
 * Returns an error message if only one date is set, or if the start is after the end. By default only the days are
 * compared. With `Number` as `measure`, the time of day is compared too.
 */
export function rangeError({ start, end }: DateRange, measure = dayOf): string | undefined {
  if (start && !end) return t('请选择结束时间');
  if (end && !start) return t('请选择开始时间');
  if (start && end && measure(start) > measure(end)) return t('开始时间不能大于结束时间');
  return undefined;
}
