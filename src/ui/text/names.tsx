import type { ComponentChildren } from 'preact';
import { toDisplayDomain, toStoredDomain } from '#/base/domain_names';
import { formatPriceWithCommas, showAmount } from '#/base/money';
import { t } from '#/base/texts';
import { Button } from '../basic/button';
import { lookUps } from './look_ups';
import css from './names.module.css';
import { roomOf } from './room';
import { Selectable } from './selectable';
import type { Tone } from './text';

interface DomainNameProps {
  /** As the server writes it; shown in its own script. */
  readonly name: string;
  readonly size?: number;
  /** One line of a row, as in lists of many: a name that has no room is cut in its middle. */
  readonly short?: boolean;
  /** Writes "l" as "L", as the markets do. */
  readonly capitalL?: boolean;
  /** A long press copies it as the server writes it, and offers to look it up. */
  readonly selectable?: boolean;
  /** A tap on a `selectable` one opens something else than what it stands in. */
  readonly onTap?: () => unknown;
}

/** From so much room on, names of one kind differ at their end, as "international-…" do. */
const LONG = 9;

/**
 * The loudest thing on a screen. It goes on in the next line where its room ends; and where it is cut, it keeps its ending,
 * which decides the price.
 */
export function DomainName({ name, size = 16, short, capitalL, selectable, onTap }: DomainNameProps) {
  const display = toDisplayDomain(name);
  const shown = capitalL ? display.replaceAll('l', 'L') : display;
  const dot = shown.indexOf('.');
  const [own, ending] = dot < 0 ? [shown, ''] : [shown.slice(0, dot), shown.slice(dot)];
  const cut = own.length - (short && roomOf(own) > LONG ? (own > '\u2e7f' ? 3 : 8) : 0);
  const words = (
    <b
      class={short ? `${css.domain} ${css.short}` : css.domain}
      style={{ fontSize: size, lineHeight: Math.round(size * 1.4) / size }}
      title={shown}
      aria-label={shown} // its parts would be read apart
    >
      <span>{own.slice(0, cut)}</span>
      {cut < own.length && <span>{own.slice(cut)}</span>}
      {!short && <wbr />}
      <i>{ending}</i>
    </b>
  );
  if (!selectable) return words;
  return (
    <Selectable whole={toStoredDomain(name)} menu={lookUps()} onTap={onTap}>
      {words}
    </Selectable>
  );
}

interface AmountProps {
  readonly value: number | string;
  /** One of 24 a screen. */
  readonly size?: number;
  /** "¥" stands before the amount, "元" behind it. */
  readonly unit?: '¥' | '元';
  readonly tone?: Tone;
}

export function Amount({ value, size = 16, unit = '¥', tone = 'amount' }: AmountProps) {
  const sign = <small>{t(unit)}</small>;
  return (
    <b class={css.amount} style={{ fontSize: size, color: `var(--${tone})` }}>
      {unit === '¥' && sign}
      {typeof value === 'number' ? showAmount(value) : formatPriceWithCommas(value)}
      {unit === '元' && sign}
    </b>
  );
}

/** Green is won or well, orange soon, blue under way, red failed, grey at rest. */
export type TagTone = 'success' | 'warning' | 'link' | 'error' | 'content' | 'rest' | 'primary';

interface TagProps {
  readonly tone?: TagTone;
  /** No longer true of the thing, or soon. */
  readonly gone?: boolean;
  /** Opens what the state is about. */
  readonly onTap?: () => unknown;
  readonly children: ComponentChildren;
}

/** Says in what state something is. */
export function Tag({ tone = 'content', gone, onTap, children }: TagProps) {
  const tag = (
    <em
      class={gone ? `${css.tag} ${css.gone}` : css.tag}
      data-tone={tone}
      style={{ color: `var(--${tone})` }}
    >
      {children}
    </em>
  );
  if (!onTap) return tag;
  return (
    <div class={css.tapped}>
      <Button look="bare" onTap={onTap}>
        {tag}
      </Button>
    </div>
  );
}
