import type { FilterChip } from './filter_params';

const SOURCE = '域名来源';

const isDays = ({ key }: FilterChip) => key === 'dqsj' || key === 'bazxsj';
const isSource = ({ key, text1 }: FilterChip) => key === 'ymlx' && text1 === SOURCE;
/** How long ago a domain came from its source. */
const isSourceTime = ({ key }: FilterChip) => key === 'ymly';

/** The conditions as they are shown: days have their unit, and the source of a domain stands with its time. */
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

/** "30_60" is a range whose sides may be open; any other value has its words in the text. */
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
