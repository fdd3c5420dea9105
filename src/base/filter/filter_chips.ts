import type { FilterChip } from './filter_params';

const SOURCE = '域名来源';

const isDays = ({ key }: FilterChip) => key === 'dqsj' || key === 'bazxsj';
const isSource = ({ key, text1 }: FilterChip) => key === 'ymlx' && text1 === SOURCE;
/**
 * Whether the chip shows how long ago the domain came into the account. Another chip shows its source, such as a
 * transfer.
 */
const isSourceTime = ({ key }: FilterChip) => key === 'ymly';

/**
 * Prepares the chips for display. Adds "天" (days) to numbers of days. Joins two chips into one: the source of a domain,
 * such as a transfer, and how long ago the domain came from there.
 */
export function formatChips(chips: readonly FilterChip[]): readonly FilterChip[] {
  const source = chips.find(isSource);
  const time = chips.find(isSourceTime);
  return chips.flatMap((chip) => {
    if (isDays(chip)) return { ...chip, text2: inDays(chip.text2) };
    if (isSource(chip)) return { ...chip, text2: chip.text2 + (time ? timeOf(time) : '') };
    if (isSourceTime(chip)) return source ? [] : { ...chip, text1: SOURCE, text2: timeOf(chip) };
    return chip;
  });
}

/**
 * Returns the number of days that the chip shows, such as "≥30天". Reads the number from `value` if this is a range:
 * "30_60", "30_" or "_60". Otherwise reads it from `text2`.
 */
function timeOf({ value, text2 }: FilterChip): string {
  const [, from, to] = /^(\d*)_(\d*)$/.exec(value) ?? [];
  if (!from && !to) return unquoted(inDays(text2));
  return inDays(from && to ? `${from}-${to}` : from ? `≥${from}` : `≤${to}`);
}

function inDays(text: string): string {
  const days = unquoted(text);
  if (days.includes('天')) return days;
  const shown = days.replace(/^([≥≤]\d+)$/, '$1天').replace(/^(\d+)-(\d+)$/, '$1天-$2天');
  return shown === days ? text : shown;
}

const unquoted = (text: string): string => text.replace(/[“”]/g, '');
